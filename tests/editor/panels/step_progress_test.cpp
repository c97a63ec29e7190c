/*
 * Follows step curves from where they are typed or imported to where they end up: in test play, in
 * local files and on the level server. The editor panel is driven by its views, the CSV parser is
 * called directly, and the progress tool runs against the test server. In the tool, imported
 * curves travel by CfgNotification message into LvCfgListData, and a push sends the changed
 * levels. Toasts are messages too, and the tests wait on them to know that a request has ended.
 */
#include <gmock/gmock.h>

#include "editor/model/state/editing_commands.h"
#include "editor/remote/auth_proxy.h"
#include "editor/remote/progress/cfg_const.h"
#include "editor/remote/progress/cfg_notification.h"
#include "editor/remote/progress/curve_csv.h"
#include "editor/remote/progress/lv_cfg_list_data.h"
#include "editor/remote/progress/lv_cfg_net_work.h"
#include "editor/shell/widgets/number_editor.h"
#include "formats/level/server.h"
#include "platform/base/files.h"
#include "platform/ui/controls/button.h"
#include "platform/ui/controls/input_field.h"
#include "tests/editor/panels/picker_test.h"
#include "tests/support/display/pixels.h"
#include "tools/servers/level_server.h"

namespace Match3Editor {

using namespace Engine;

namespace {

using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::Not;

// Each item is the step offset, the target step and then the values: {1, 9, {0.5f}} is titled
// stepOffset:1 targetStep:9.
StepProgressPtr Curves(std::vector<StepProgressItem> curves) {
  return std::make_shared<StepProgressData>(StepProgressData{std::move(curves)});
}

void WriteCurves(const std::string& name, std::vector<StepProgressItem> curves) {
  Files::Write(CfgConst::WritableRoot() + "/" + name, LCEFlatBufferHelper::Serialize({std::move(curves)}));
}

using CurvePanel = Testing::PickerTest;

TEST_F(CurvePanel, ATypedCurveReachesTestPlay) {
  WriteCurves("level_3.bytes", {{2, 20, {0.25f, 1}}, {5, 23, {0.1f, 0.5f, 0.9f}}});
  EditLevel(3);
  Click("V4Toggle");
  Click("LECurveConfigPanel/Edit");
  Click("LECurveConfigPanel/AddCurve");
  Click("LECurveConfigPanel/UseOffset");
  Testing::Screenshot().Save("editor_curves");
  EXPECT_EQ(Get<InputField>("LECurveConfigPanel/Offset/Input").Text(), "2");
  // The new curve is the last, and has the lowest offset.
  const NumberEditor& offset = Get<NumberEditor>("LECurveConfigPanel/Offset");
  offset.btnIncrease->OnClick.Invoke();
  offset.btnDecrease->OnClick.Invoke();
  EXPECT_EQ(offset.input->Text(), "2");
  EXPECT_TRUE(offset.btnDecrease->Interactable());

  // Commas and spaces both separate values. One bad word rejects the whole text, so the 1 before
  // "many" is not taken and the field shows the last good curve again.
  Enter("Curve/Values", "1,5 2.5");
  Enter("Curve/Values", "1 many");
  EXPECT_THAT(TakeErrors(), ElementsAre("Invalid detail input: 'many'"));
  EXPECT_EQ(Get<InputField>("Curve/Values").Text(), "1, 5, 2.5");
  Click("LECurveConfigPanel/Close");
  Click("TestLevelButton");
  EXPECT_THAT(TextOf("Facts"), HasSubstr("step offset 2  ·  curve 1 5 2.5"));

  Click("BackToEditor");
  EditorBus::Notify<EnterLevelCommand>(1);
  EXPECT_FALSE(Get<Toggle>("V4Toggle").IsOn() || Get<Toggle>("UseStep").IsOn());
  Click("TestLevelButton");
  EXPECT_THAT(TextOf("Facts"), Not(HasSubstr("curve")));
}

TEST_F(CurvePanel, LoadDropsTheEditsOfALevelWithoutAFile) {
  EditLevel(1);
  Click("V4Toggle");
  Click("LECurveConfigPanel/Edit");
  Click("LECurveConfigPanel/AddCurve");
  EXPECT_EQ(Get<InputField>("Curve/StepOffset").Text(), "0");
  // The zero-width space between 1 and 2 is dropped, which leaves 12. The escape takes exactly
  // four hex digits, so the last 2 is a character of its own.
  Enter("Curve/StepOffset", "1\u200B2");
  EXPECT_EQ(Get<InputField>("LECurveConfigPanel/Offset/Input").Text(), "12");
  Click("LECurveConfigPanel/Load");
  EXPECT_FALSE(IsShown("Curves/Curve"));
}

TEST(CurveCsv, ASpreadsheetsExportIsRead) {
  for (const std::string start : {"\xEF\xBB\xBF", "\r\n关卡,offset,target,1,2\r\n"}) {
    // Level 9 first gets {0, 2, {0.5, 1}}; the empty cells at the row's end and the rows without
    // content are passed over. 009 is the same level, so its curve joins the first in file order,
    // not sorted by offset. The keys keep the order of first appearance.
    const CurvesByLevel levels = ParseCurveCsv(start + "9,0,2,0.5,1,,\r\n,,,\r\n\r\n3,1,1,1\n009, -2 ,7,2.5e-1");
    EXPECT_THAT(levels.Keys(), ElementsAre("9", "3"));
    EXPECT_EQ(*levels.at("9"), *Curves({{0, 2, {0.5f, 1}}, {-2, 7, {0.25f}}}));
  }
}

TEST(CurveCsv, ABadLineIsNamed) {
  const std::pair<const char*, const char*> cases[] = {
      {"level,offset\n\n", "holds no curve"},
      {"1,0,2,,,", "line 1: expected level,"},
      {"1;0;2;0.5", "line 1: expected level,"},
      {"-1,0,2,1", R"(line 1: "-1" in column 1)"},
      {"1x,0,2,1", R"(line 1: "1x" in column 1)"},
      {"head\r\n\r\nhead,0,2,1", R"(line 3: "head" in column 1)"},
      {"1,0.5,2,1", "in column 2"},
      {"1,0,2147483648,1", "in column 3"},
      {"1,0,2,0.5,,1", "in column 5"},
      {"1,0,2,NaN", "in column 4"},
      {"1,0,2,1e39", "in column 4"},
      {"1,0,2,1\n2,0,2,1\n01,0,3,1", "line 3: level 1 has the step offset 0 twice"},
  };
  for (const auto& [text, message] : cases) {
    EXPECT_THAT([&] { ParseCurveCsv(text); }, testing::ThrowsMessage<FormatError>(HasSubstr(message))) << text;
  }
}

class ProgressTool : public Testing::PickerTest {
 protected:
  // Registers before the tool starts, so that toasts of the first pull are not missed. Starting is
  // left to the test, which can lay out files before it.
  void SetUp() override {
    CfgNotification::Register<std::string>(CfgConst::Toast,
                                           [this](const std::string& text) { toasts.push_back(text); });
  }
  void SignIn() { Files::Write(AuthProxy::AuthFilepath(), "ann\n\r" + Servers::LevelServer::TokenFor(servers, "ann")); }
  void Start(const std::string& outcome = "PullAllLevel success") {
    SignIn();
    StartGame("StepProgressTool");
    WaitFor(outcome);
  }
  // Matches the whole text, then clears the list, so that later checks see new toasts only. A
  // failed ASSERT_TRUE leaves just this helper; the test goes on.
  void WaitFor(const std::string& toast) {
    ASSERT_TRUE(StepUntil([&] { return std::ranges::count(toasts, toast) > 0; })) << testing::PrintToString(toasts);
    toasts.clear();
    Step();
  }
  void Import(const CurvesByLevel& curves) {
    CfgNotification::Send<CurvesByLevel>(CfgConst::CsvImportCompleted, curves);
    Step();
  }
  void ImportFile(std::string_view text) {
    home.Write("curves.csv", text);
    Click("Bar/Import");
    Type("ImportDialog/Path", home.Path("curves.csv"));
    Hit(KeyCode::Return);
  }
  static StepProgressData CurvesOf(const std::string& lv) { return Deref(LvCfgListData::Instance().GetData(lv)); }
  static LevelItemStatus StatusOf(const std::string& lv) { return LvCfgListData::Instance().GetItemStatus(lv).status; }
  Servers::Host& Tool() { return servers.GetHost("tool"); }

  static constexpr char kSave[] = "/api/m3/config/data/save_fb";
  std::vector<std::string> toasts;
};

TEST_F(ProgressTool, WithoutAnAccountItShowsTheLocalFilesOnly) {
  Files::Write(CfgConst::VersionFilePath(), R"({"7": {"version": 2, "author": "bob"}, "8": {"version": 1}})");
  // The lv_ prefix is accepted and gives level 7, abc is refused as a name, and 8, though its
  // content cannot be read, still gets a row without curves.
  WriteCurves("lv_7.bytes", {{1, 9, {0.5f}}});
  WriteCurves("abc.bytes", {});
  Files::Write(CfgConst::WritableRoot() + "/8.bytes", "no curves");
  StartGame("StepProgressTool");
  Step();
  EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("8.bytes"), "LoadLocalData: file name abc is not valid",
                                        "No author, login first.."));

  Click("Lv7");
  EXPECT_EQ(TextOf("Curve/Title"), "stepOffset:1  targetStep:9");
  EXPECT_EQ(Get<RectTransform>("Curve/Fill").SizeDelta().y, 300);
  EXPECT_THAT(Testing::Screenshot().At(RectOf("Curve/Fill").Center()), Testing::IsColor(Color::Red()));
  for (const char* button : {"Pull", "Push", "PushAll"}) EXPECT_FALSE(Get<Button>(button).Interactable());
  Enter("LevelId", "8");
  EXPECT_FALSE(IsShown("Curves/Curve"));
  EXPECT_TRUE(IsShown("Lv8/Selected"));
  EXPECT_FALSE(IsShown("Lv7/Selected"));
  // The id is looked up as text, so 08 does not find 8, while the CSV parser reads 009 as 9.
  Enter("LevelId", "08");
  EXPECT_EQ(toasts.back(), "Not found");

  StepFrames(30, 0.1f);
  EXPECT_FALSE(IsShown("Toasts/Toast"));
  Click("Bar/Import");
  Click("ImportDialog/OK");
  EXPECT_EQ(toasts.back(), "请先选择 CSV 文件");
  Testing::Screenshot().Save("progress_tool_import");
  Click("ImportDialog/Cancel");
  EXPECT_FALSE(IsShown("ImportDialog"));

  SignIn();
  Click("PullAll");
  WaitFor("PullAllLevel success");
  EXPECT_TRUE(Get<Button>("PushAll").Interactable());
}

TEST_F(ProgressTool, AnImportCanStillBePushedAfterASoftRestart) {
  Start();
  ImportFile("2,7,1,0.25");
  // The restart must keep level 2 marked as changed, or the push would have nothing to send.
  RunInGame("LumoKit.Bridge.RequestSoftRestart('Developer')");
  FinishRestart();
  Click("Lv2");
  Click("Bar/Push");
  WaitFor("PushLevel success: 2");
}

TEST_F(ProgressTool, AnImportJoinsOrReplacesALevelsCurvesAndIsPushed) {
  WriteCurves("40.bytes", {});
  Start();
  // The message replaces the curves of level 2 with offsets 0 and 5. The file then joins by
  // offset: its 0 takes the place of the old one, its 7 is added, and the result is sorted to 0,
  // 5, 7.
  Import({{"2", Curves({{0, 9, {1}}, {5, 9, {1}}})}});
  ImportFile("2,7,1,0.25\n2,0,1,0.5\n40,0,1,1");
  EXPECT_THAT(toasts, ElementsAre(HasSubstr("Imported 2 level(s)")));
  EXPECT_EQ(CurvesOf("2"), *Curves({{0, 1, {0.5f}}, {5, 9, {1}}, {7, 1, {0.25f}}}));

  Click("Bar/Import");
  Click("ImportDialog/Clean");
  // The dialog still holds the path of the last import, so new content in the same file is enough.
  // With Clean on, this curve replaces the three instead of joining them.
  home.Write("curves.csv", "2,5,1,0.75");
  Click("ImportDialog/OK");
  Click("PushAll");
  WaitFor("PushAllLevel success");
  EXPECT_EQ(Tool().Requests(kSave).size(), 2u);
  EXPECT_EQ(*LCEFlatBufferHelper::Deserialize(Files::Read(servers.DataPath("s3/m3/level_config/2_v2"))),
            *Curves({{5, 1, {0.75f}}}));
}

TEST_F(ProgressTool, AFailedImportChangesNothingAndSaysWhy) {
  std::vector<std::string> failures;
  CfgNotification::Register<std::string>(CfgConst::CsvImportFailed,
                                         [&](const std::string& why) { failures.push_back(why); });
  Files::Write(CfgConst::VersionFilePath(), R"({"50": {"version": 3}})");
  Start();
  const StepProgressData before = CurvesOf("2");
  // The first row is good, but an import is all or nothing: level 2 must stay as it was when a
  // later row is bad.
  ImportFile("2,0,1,1\n3,0,1,one");
  EXPECT_THAT(toasts, ElementsAre(HasSubstr("CSV 解析失败：line 2")));
  EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("CSV 解析失败：" + home.Path("curves.csv") + "\nline 2")));
  ImportFile("2,0,1,1\n50,0,1,1");
  EXPECT_THAT(failures, ElementsAre(HasSubstr("line 2"), HasSubstr("level 50 has not been pulled")));
  EXPECT_EQ(CurvesOf("2"), before);
  EXPECT_TRUE(LvCfgListData::Instance().GetChangedLevelIds().empty());
  TakeErrors();
}

TEST_F(ProgressTool, AnImportJoinsNoCurvesButTheServers) {
  Files::Write(CfgConst::VersionFilePath(), R"({"2": {"version": 1}})");
  WriteCurves("2.bytes", {});
  // The list request fails once, so level 2 has a local file but was not pulled. An import is
  // refused until then, as it would join curves that may not be the server's.
  Tool().Fail("/api/m3/config/data/getList_fb", 500, 1);
  Start("PullAllLevel failed");
  ImportFile("2,7,1,1");
  EXPECT_THAT(toasts, ElementsAre(HasSubstr("level 2 has not been pulled")));
  EXPECT_FALSE(LvCfgListData::Instance().IsPulled("3"));

  Click("Lv2");
  Click("Bar/Pull");
  WaitFor("PullLevel success: 2");
  const size_t pulled = CurvesOf("2").progress.size();
  ImportFile("2,7,1,1");
  EXPECT_EQ(CurvesOf("2").progress.size(), pulled + 1);
  TakeErrors();
}

TEST_F(ProgressTool, AnImportThatWasNeverPushedGivesWayToTheServersCurves) {
  // localEditAt marks an edit that was not pushed. The pull at the start drops it with a warning:
  // level 2 gets the server's curves, and 40, which the server lacks, leaves the list.
  Files::Write(CfgConst::VersionFilePath(), R"({"2": {"version": 1, "localEditAt": 5}, "40": {"localEditAt": 5}})");
  WriteCurves("2.bytes", {});
  Start();
  EXPECT_TRUE(log.Contains("are lost: 2, 40"));
  EXPECT_FALSE(CurvesOf("2").progress.empty());
  EXPECT_THAT(LvCfgListData::Instance().LocalVersionKeys(), ElementsAre("2", "1", "3"));
  Click("PushAll");
  WaitFor("PushAllLevel success");
}

TEST_F(ProgressTool, APushStoresTheNewVersionForTheLevelThatWasPushed) {
  Files::Write(CfgConst::VersionFilePath(), R"({"12": {"version": 3}})");
  WriteCurves("12.bytes", {});
  Start();
  Click("Lv12");
  Click("Bar/Push");
  EXPECT_THAT(toasts, ElementsAre("没有修改！"));

  const StepProgressPtr curves = Curves({{1, 2, {0.5f, 1}}});
  Import({{"12", curves}, {"2", curves}});
  Tool().Answer(kSave, {.body = Formats::Serialize(gen::fbs::LevelDataRespT{.Version = 4})});
  // Holding the answer keeps the push of 12 open while the selection moves. The key does nothing
  // under the overlay, but calling OnClick directly gets past it and selects 2. The result must
  // still be stored for 12.
  Tool().Hold(kSave);
  Type("LevelId", "2");
  Click("Bar/Push");
  EXPECT_TRUE(IsShown("Waiting/Overlay"));
  Testing::Screenshot().Save("progress_tool_waiting");
  Hit(KeyCode::KeypadEnter);
  EXPECT_TRUE(IsShown("Lv12/Selected"));
  Get<Button>("Go").OnClick.Invoke();
  EXPECT_TRUE(IsShown("Lv2/Selected"));
  Tool().Release();
  WaitFor("PushLevel success: 12");

  ASSERT_EQ(Tool().Requests(kSave).size(), 1u);
  const auto sent = Formats::Deserialize<gen::fbs::LevelConfigDataT>(Tool().Requests(kSave)[0].body);
  // The request carries the version the level had, 3; the answered 4 shows in the row and the
  // version file.
  EXPECT_EQ(sent->Version, 3u);
  EXPECT_EQ(*LCEFlatBufferHelper::Deserialize(Files::Read(servers.DataPath("s3/m3/level_config/12_v4"))), *curves);
  EXPECT_EQ(TextOf("Lv12/Version"), "v 4");
  EXPECT_THAT(Files::Read(CfgConst::VersionFilePath()), HasSubstr(R"("12":{"version":4,"author":"ann")"));
  EXPECT_EQ(StatusOf("2"), LevelItemStatus::LOCAL_NEWWER);
  EXPECT_FALSE(IsShown("Waiting/Overlay"));
}

TEST_F(ProgressTool, PullAllKeepsAChangedLevelAndPullReplacesIt) {
  Start();
  const StepProgressPtr mine = Curves({{1, 2, {0.5f, 1}}});
  Import({{"2", mine}, {"40", mine}});
  // PullAll leaves changed levels alone: 2 stays newer locally, and 40, unknown to the server,
  // stays new. Pulling a single level discards its edit.
  Click("PullAll");
  WaitFor("PullAllLevel success");
  EXPECT_EQ(StatusOf("2"), LevelItemStatus::LOCAL_NEWWER);
  EXPECT_EQ(StatusOf("40"), LevelItemStatus::NEW);
  EXPECT_FALSE(IsShown("Lv40/Version"));
  EXPECT_FALSE(LvCfgListData::Instance().IsDifferent("2", *mine));
  Click("Lv3");
  StepFrames(30, 0.1f);
  Testing::Screenshot().Save("progress_tool");

  Click("Lv2");
  Click("Bar/Pull");
  WaitFor("PullLevel success: 2");
  EXPECT_EQ(StatusOf("2"), LevelItemStatus::NO_CHANGE);
  EXPECT_EQ(TextOf("Curve/Title"), "stepOffset:0  targetStep:18");
  EXPECT_TRUE(LvCfgListData::Instance().IsDifferent("2", *mine));

  Click("Lv40");
  Click("Bar/Pull");
  WaitFor("PullLevel failed: 40");
  EXPECT_THAT(TakeErrors(), Contains("PullLevel failed: 2"));
  // A reply that cannot be read must end as a failed pull and lift the overlay.
  Tool().Answer("/api/m3/config/data/getList_fb", {.body = "garbage"});
  Click("PullAll");
  WaitFor("PullAllLevel failed");
  EXPECT_FALSE(IsShown("Waiting/Overlay"));
  TakeErrors();
}

TEST_F(ProgressTool, PushAllGoesOnAfterAFailureAndReportsIt) {
  Start();
  Import({{"1", Curves({})}, {"2", Curves({})}});
  // Level 1 is sent first and uses up the one failure; 2 still goes through to version 2, and 1
  // stays changed for the next PushAll.
  Tool().Fail(kSave, 500, 1);
  Click("PushAll");
  WaitFor("PushAllLevel failed");
  EXPECT_THAT(TakeErrors(), Contains("PushLevel failed: 500"));
  EXPECT_THAT(LvCfgListData::Instance().GetChangedLevelIds(), ElementsAre("1"));
  EXPECT_EQ(TextOf("Lv2/Version"), "v 2");
  Click("PushAll");
  WaitFor("PushAllLevel success");
}

TEST_F(ProgressTool, AMessageReachesEachHandlerOfItsFormOnceDespiteAnothersError) {
  std::string calls;
  const Action<const std::string&> text = [&](const std::string& argument) { calls += argument; };
  // Removes the next handler and throws, both in the middle of a send. The removed handler still
  // gets "first ", as the round under way is not cut short, but it misses "second ".
  CfgNotification::Register<std::string>("m", [&](const std::string&) {
    CfgNotification::Unregister<std::string>("m", text);
    throw ArgumentError("broken");
  });
  CfgNotification::Register<std::string>("m", text);
  CfgNotification::Register<std::string>("m", text);
  CfgNotification::Register<int32_t>("m", [&](int32_t) { calls += "number"; });
  CfgNotification::Register("m", [&] { calls += "plain"; });
  // Four, not five: registering the same handler again adds nothing. The argument type is part of
  // the match, so the int32_t handler stays silent and "plain" comes from the send without an
  // argument.
  EXPECT_EQ(CfgNotification::GetListenerCount("m"), 4);

  CfgNotification::Send<std::string>("m", "first ");
  CfgNotification::Send<std::string>("m", "second ");
  CfgNotification::Send("m");
  EXPECT_EQ(calls, "first plain");
  EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("broken"), HasSubstr("broken")));
}

}  // namespace
}  // namespace Match3Editor
