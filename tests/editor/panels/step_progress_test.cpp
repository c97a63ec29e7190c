#include <gmock/gmock.h>

#include "editor/remote/auth_proxy.h"
#include "editor/remote/progress/cfg_const.h"
#include "editor/remote/progress/cfg_notification.h"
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

  Enter("Curve/Values", "1,5 2.5");
  Enter("Curve/Values", "1 many");
  EXPECT_THAT(TakeErrors(), ElementsAre("Invalid detail input: 'many'"));
  EXPECT_EQ(Get<InputField>("Curve/Values").Text(), "1, 5, 2.5");
  Click("LECurveConfigPanel/Close");
  Click("TestLevelButton");
  EXPECT_THAT(TextOf("Facts"), HasSubstr("step offset 2  ·  curve 1 5 2.5"));
}

TEST_F(CurvePanel, LoadDropsTheEditsOfALevelWithoutAFile) {
  EditLevel(1);
  Click("V4Toggle");
  Click("LECurveConfigPanel/Edit");
  Click("LECurveConfigPanel/AddCurve");
  EXPECT_EQ(Get<InputField>("Curve/StepOffset").Text(), "0");
  Enter("Curve/StepOffset", "1\u200B2");
  EXPECT_EQ(Get<InputField>("LECurveConfigPanel/Offset/Input").Text(), "12");
  Click("LECurveConfigPanel/Load");
  EXPECT_FALSE(IsShown("Curves/Curve"));
}

class ProgressTool : public Testing::PickerTest {
 protected:
  void SetUp() override {
    CfgNotification::Register<std::string>(CfgConst::Toast,
                                           [this](const std::string& text) { toasts.push_back(text); });
  }
  void Start() {
    Files::Write(AuthProxy::AuthFilepath(), "ann\n\r" + Servers::LevelServer::TokenFor(servers, "ann"));
    StartGame("StepProgressTool");
    WaitFor("PullAllLevel success");
  }
  void WaitFor(const std::string& toast) {
    ASSERT_TRUE(StepUntil([&] { return std::ranges::count(toasts, toast) > 0; })) << testing::PrintToString(toasts);
    toasts.clear();
    Step();
  }
  void Import(const CurvesByLevel& curves) {
    CfgNotification::Send<CurvesByLevel>(CfgConst::CsvImportCompleted, curves);
    Step();
  }
  static LevelItemStatus StatusOf(const std::string& lv) { return LvCfgListData::Instance().GetItemStatus(lv).status; }
  Servers::Host& Tool() { return servers.GetHost("tool"); }

  static constexpr char kSave[] = "/api/m3/config/data/save_fb";
  std::vector<std::string> toasts;
};

TEST_F(ProgressTool, WithoutAnAccountItShowsTheLocalFilesOnly) {
  Files::Write(CfgConst::VersionFilePath(), R"({"7": {"version": 2, "author": "bob"}, "8": {"version": 1}})");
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
  for (const char* button : {"Pull", "Push", "PullAll", "PushAll"}) EXPECT_FALSE(Get<Button>(button).Interactable());
  Enter("LevelId", "8");
  EXPECT_FALSE(IsShown("Curves/Curve"));
  EXPECT_TRUE(IsShown("Lv8/Selected"));
  EXPECT_FALSE(IsShown("Lv7/Selected"));
  Enter("LevelId", "08");
  EXPECT_EQ(toasts.back(), "Not found");

  StepFrames(30, 0.1f);
  EXPECT_FALSE(IsShown("Toasts/Toast"));
  Click("Bar/Import");
  Click("ImportDialog/OK");
  Testing::Screenshot().Save("progress_tool_import");
  Click("ImportDialog/Cancel");
  EXPECT_FALSE(IsShown("ImportDialog"));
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
  Tool().Answer("/api/m3/config/data/getList_fb", {.body = "garbage"});
  Click("PullAll");
  WaitFor("PullAllLevel failed");
  EXPECT_FALSE(IsShown("Waiting/Overlay"));
  TakeErrors();
}

TEST_F(ProgressTool, PushAllGoesOnAfterAFailureAndReportsIt) {
  Start();
  Import({{"1", Curves({})}, {"2", Curves({})}});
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
  CfgNotification::Register<std::string>("m", [&](const std::string&) {
    CfgNotification::Unregister<std::string>("m", text);
    throw ArgumentError("broken");
  });
  CfgNotification::Register<std::string>("m", text);
  CfgNotification::Register<std::string>("m", text);
  CfgNotification::Register<int32_t>("m", [&](int32_t) { calls += "number"; });
  CfgNotification::Register("m", [&] { calls += "plain"; });
  EXPECT_EQ(CfgNotification::GetListenerCount("m"), 4);

  CfgNotification::Send<std::string>("m", "first ");
  CfgNotification::Send<std::string>("m", "second ");
  CfgNotification::Send("m");
  EXPECT_EQ(calls, "first plain");
  EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("broken"), HasSubstr("broken")));
}

}  // namespace
}  // namespace Match3Editor
