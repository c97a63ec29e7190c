/*
 * Runs the level list against a test server: designers change, push and pull levels, and the tests
 * compare the files, the version records, the colours of the rows and the requests that arrived. A
 * level's state comes from three places, its file, the local version record and the list last
 * fetched from the server, and most tests bring these out of step on purpose. A colleague is
 * played by saving straight to the server, another editor on the same home by writing to the disk
 * behind the running one. The server's answers can be held back or made to fail, to look at the
 * editor in between.
 */
#include "editor/model/level/flat_buffers_help.h"
#include "editor/model/level/level_json.h"
#include "editor/model/level/level_meta_comparer.h"
#include "editor/model/level/level_repository.h"
#include "editor/model/state/editing_commands.h"
#include "editor/model/state/level_data_proxy.h"
#include "editor/panels/config/le_config_main_panel.h"
#include "editor/panels/level_list/le_level_list_panel.h"
#include "editor/remote/remote_commands.h"
#include "editor/shell/dialogs/dialogs.h"
#include "editor/shell/dialogs/toast_view.h"
#include "editor/shell/services.h"
#include "editor/shell/widgets/level_item_view.h"
#include "formats/level/level.h"
#include "formats/level/server.h"
#include "platform/base/json.h"
#include "platform/render/texture.h"
#include "tests/editor/panels/signed_in_test.h"
#include "tests/support/editor/sample_levels.h"
#include "tools/servers/identity_provider.h"

namespace Match3Editor {
namespace {

using namespace Engine;
using namespace testing;
using enum LevelItemStatus;

const std::string kSave = "/api/m3/level/data/save_fb";

class LevelList : public SignedInTest {
 protected:
  // Looks the window up anew on every call. Some tests destroy the editor and start another, after
  // which a kept reference would dangle.
  static LELevelListPanel& Window() { return *Services::FindView<LELevelListPanel>(); }
  // Empty for a level whose row is scrolled out of sight, so Looks may be asked only about levels
  // that are in view.
  static Engine::Ref<CellView> RowOf(int32_t id) { return Window().listView->ShownItem(LevelRepo::IndexOf(id)); }
  static bool Looks(int32_t id, LevelItemStatus status) {
    return RowOf(id)->GetComponent<LevelItemView>()->imageStatus->Color() == LevelItemView::StatusColor(status);
  }

  // Paints one cell of the level and saves it, and goes back to the list.
  void Change(int32_t id) {
    Select(id);
    Click("LevelButtons/Edit");
    ClickAt(CellPoint(3, 4));
    EditorBus::Notify<SaveLevelCommand>();
    // Saving leaves the board in front. The list has to come back, and run for a step, before a
    // test can look at its rows.
    Services::ShowView<LELevelListPanel>();
    Step();
  }
  void Enter(const std::string& text) {
    // The dialog has to be in place before its input can be typed into.
    Settle();
    Type("Main/Body/Input", text);
    Answer("OK");
  }
  void Manage(std::string_view tool_button) {
    // The panel may still be open from an earlier tool, so its button is clicked only when it is
    // not. That lets calls follow one another.
    if (!IsShown("ManagerPanel")) Click("ManagerTool");
    Press(tool_button);
  }
  // Stores the given sample as the next version of the level, past the editor's own push, so that
  // local files and records know nothing of it. A failed ASSERT ends this helper but not the test
  // that called it.
  void PushAsColleague(int32_t id, int32_t sample) {
    const Bytes file = Testing::SampleLevel(sample);
    const auto record =
        Formats::Serialize(gen::fbs::LevelDataT{.Id = static_cast<uint32_t>(id), .Data = Formats::ToByteList(file)});
    const auto saved = ETServer::Save(ETServer::Api::Level, "save_fb?", record);
    ASSERT_TRUE(StepUntil([&] { return saved.IsDone(); }));
  }
  // As another editor on the same home would.
  static void StoreElsewhere(int32_t id, const std::string& member, int32_t value) {
    // Changes the record on disk alone. The running editor still has the old one in memory until
    // it reads the file again.
    const std::string versions = LEPathUtility::GetLocalLevelVersionPath();
    Json stored = ParseJson(Files::ReadText(versions));
    stored[ToText(id)][member] = value;
    Files::Write(versions, DumpJson(stored));
  }
  // Lists the pushes that reached the server, in order and including those it answered with an
  // error. The list grows through a test until ForgetRequests empties it.
  std::vector<uint32_t> PushedIds() const {
    std::vector<uint32_t> ids;
    for (const auto& push : tool.Requests(kSave))
      ids.push_back(Formats::Deserialize<gen::fbs::LevelDataT>(push.body)->Id);
    return ids;
  }
};

TEST_F(LevelList, OneDesignerPushesALevelAndAnotherGetsIt) {
  EXPECT_EQ(TextOf("Bar/Account"), "designer");
  Change(1);
  EXPECT_TRUE(Looks(1, LOCAL_NEWWER));
  EXPECT_EQ(RowOf(1)->GetComponent<LevelItemView>()->textTime->Text(), Clock::Now().ToString());
  const Bytes edited = FileOf(1);
  Type("CommentRow/Comment", "harder");
  Press("LevelButtons/Push");
  EXPECT_TRUE(Looks(1, NO_CHANGE));

  const Servers::Request push = tool.Requests(kSave).at(0);
  EXPECT_EQ(Servers::LevelServer::AccountOf(servers, push), "designer");
  const auto record = Formats::Deserialize<gen::fbs::LevelDataT>(push.body);
  EXPECT_EQ(Formats::ViewOf(record->Data), edited);
  // Level 1 has seven columns, drawn 50 pixels wide each, which makes 350.
  EXPECT_EQ(Texture2D::Decode(Text::FromBase64(*record->Pic))->Width(), 7 * 50);
  EXPECT_EQ(Texture2D::Decode(Text::FromBase64(*record->GamePic))->Height(), 640);
  // The sample levels are on the server as version 1, so the first push is stored as version 2.
  EXPECT_EQ(Files::Read(servers.DataPath("s3/m3/level_repo/1_v2.bytes")), edited);
  Press("LevelButtons/Push");
  EXPECT_TRUE(Shows("No change."));
  Window().MergeRemoteLevelList();
  Select(1);
  EXPECT_EQ(Get<InputField>("CommentRow/Comment").Text(), "harder");

  // The second designer gets a fresh editor and an empty home. The home must be set before the
  // editor starts, or it would find the first designer's files and have nothing to fetch.
  DestroyImmediate(LevelEditor::Instance()->GetObject());
  const Testing::TempDir other_home;
  Device::Settings().home_directory = other_home.Path();
  StoreAccount("bob");
  LevelEditor::OnReturnEditor();
  ASSERT_TRUE(StepUntil([] { return LEPathUtility::IsBinaryLevelFileExist(1); }));
  WaitForServer();
  // Compares what the files mean and not their bytes. The check after it makes sure that the edit
  // has arrived, and not the sample.
  EXPECT_TRUE(
      LevelMetaComparer::Equals(*FlatBuffersHelp::Deserialize(FileOf(1)), *FlatBuffersHelp::Deserialize(edited)));
  EXPECT_NE(FileOf(1), Testing::SampleLevel(1));
  EXPECT_EQ(LevelRepo::Find(1)->Comment, "harder");
  EXPECT_FALSE(IsShown("ManagerTool"));
}

TEST_F(LevelList, PushAndReturnUploadsOneVersion) {
  Change(1);
  // With the answer held back the push stays under way while Return is pressed, which is when a
  // second upload could slip in.
  tool.Hold(kSave);
  Testing::Mouse::Click(PointOn("LevelButtons/Push"));
  Hit(KeyCode::Return);  // In the frame of the click, and again under the overlay.
  ASSERT_TRUE(StepUntil([] { return IsShown("LEWaitingView"); }, 0.02f));
  Hit(KeyCode::Return);
  tool.Release();
  WaitForServer();
  EXPECT_EQ(PushedIds().size(), 1u);
}

TEST_F(LevelList, LocalChangesAreReplacedOnlyOnceTheDesignerAgrees) {
  const Bytes original = FileOf(2);
  Change(2);
  tool.ForgetRequests();
  Press("PullAll");
  EXPECT_TRUE(Shows("Conflicted! Replace with remote?\nLevels:2"));
  Answer("Cancel");
  Press("LevelButtons/Pull");
  EXPECT_TRUE(Shows("Discard local changes?"));
  Answer("Cancel");
  // The one request is the list that PullAll fetched. Pulling a single level asked its question
  // before it sent anything.
  EXPECT_THAT(tool.Requests(), SizeIs(1));
  EXPECT_TRUE(Looks(2, LOCAL_NEWWER));

  Press("PullAll");
  Answer("OK");
  EXPECT_EQ(FileOf(2), original);
  EXPECT_TRUE(Looks(2, NO_CHANGE));

  Type("CommentRow/Comment", "fine");
  EXPECT_TRUE(IsShown("CommentChanged"));
  Press("PushComment");
  EXPECT_FALSE(IsShown("CommentChanged"));
  Press("PullAll");
  EXPECT_EQ(LevelRepo::FindRemoteVersion(2)->comment, "fine");
}

TEST_F(LevelList, APullAsksForALevelThatAnotherEditorHasChanged) {
  // Level 2 now counts as changed on disk while the running editor takes it for unchanged. The
  // pull has to look at the record again to know that it must ask.
  StoreElsewhere(2, "localEditAt", 1);
  Select(2);
  Press("LevelButtons/Pull");
  Answer("OK");
  EXPECT_TRUE(Looks(2, NO_CHANGE));
}

TEST_F(LevelList, WhatAnotherEditorSavesBehindTheQuestionOfAPullStaysMarked) {
  Change(1);
  Press("PullAll");
  EXPECT_TRUE(Shows("Conflicted!"));
  StoreElsewhere(2, "localEditAt", 1);
  Answer("Cancel");
  // Writes this editor's records after the other one has marked level 2. They have to be merged,
  // as writing back the state from memory would lose that mark.
  Change(1);
  // Reads the records back from disk, so the next check is about the file and not about memory.
  LevelDataProxy::Get()->RefreshLocalVersion();
  EXPECT_TRUE(LevelDataProxy::Get()->CheckLocalChanged(2));
}

TEST_F(LevelList, ALevelThatAnotherEditorHasPulledIsOpenedAnew) {
  Select(2);
  Click("LevelButtons/Edit");
  // A second proxy has its own memory of the versions but shares the files, just like another
  // editor on the same home.
  LevelDataProxy other;
  other.InitCurrentLevelId();
  const auto pull_elsewhere = [&](int32_t version) {
    LevelRepository::SaveBinary(2, Testing::SampleLevel(1));
    other.SetLocalVersion(2, version, 0);
    other.SaveLocalVersion();
  };
  Files::Delete(LEPathUtility::GetBinaryLevelPath(2));
  other.DeleteLocalVersion(2);
  LevelDataProxy::Get()->RefreshLocalVersion();
  EXPECT_EQ(Level().Page(0).Columns(), 9) << "a deleted one stays open";

  pull_elsewhere(2);
  {
    // Writing fails within this block. The save throws, and yet the board has already taken up the
    // level that the other editor pulled: it goes from nine columns to seven.
    const Files::FailureHook full_disk([](FileOperation operation, auto) { return operation == FileOperation::Write; });
    EXPECT_THROW(LevelDataProxy::Get()->SaveLocalVersion(), IoError);
  }
  EXPECT_EQ(Level().Page(0).Columns(), 7);

  ClickAt(CellPoint(3, 4));
  pull_elsewhere(3);
  // Three pushes after version 1 bring the server to version 4, ahead of the 3 pulled elsewhere.
  // Together with the unsaved click there are now two reasons to reopen the level, and one
  // question has to cover both.
  for (int32_t version = 2; version <= 4; ++version) PushAsColleague(2, 3);
  EditorBus::Notify<PullLevelListCommand>(true);
  WaitForServer();
  EXPECT_THAT(LevelEditor::Instance()->GetComponentsInChildren<LEAlertView>(), SizeIs(1)) << "it asks once";
}

TEST_F(LevelList, ThePushedCommentIsNotOneThatAColleagueHasReplaced) {
  Change(1);
  const auto replaced = ETServer::SetComment(1, "for May");
  ASSERT_TRUE(StepUntil([&] { return replaced.IsDone(); }));
  Press("PullAll");
  // Cancel keeps the edited level but not the old comment. The list has been fetched by then, so
  // the push carries the new one.
  Answer("Cancel");
  Press("LevelButtons/Push");
  EXPECT_EQ(Formats::Deserialize<gen::fbs::LevelDataT>(tool.Requests(kSave).at(0).body)->Comment, "for May");

  // A comment alone makes no new version of the level. It has to reach the list even when no file
  // needs to be fetched.
  const auto again = ETServer::SetComment(2, "for June");
  ASSERT_TRUE(StepUntil([&] { return again.IsDone(); }));
  Press("PullAll");
  Select(2);
  EXPECT_EQ(Get<InputField>("CommentRow/Comment").Text(), "for June") << "though there was nothing to fetch";
}

TEST_F(LevelList, AFileThatWasPutIntoTheFolderByHandIsAConflict) {
  LevelDataProxy::Get()->ClearLocal();
  // The file has no version record, so nothing tells where it comes from. A pull treats it like a
  // local change and asks.
  LevelRepository::SaveBinary(2, Testing::SampleLevel(1));
  Press("PullAll");
  EXPECT_TRUE(Shows("Conflicted! Replace with remote?\nLevels:2"));
  Answer("Cancel");
  EXPECT_TRUE(Looks(2, LOCAL_NEWWER));
  EXPECT_EQ(FileOf(2), Testing::SampleLevel(1));
}

TEST_F(LevelList, LevelsAreMadeCopiedAndDeleted) {
  // 0 lies below the permitted range, and 3 is already taken.
  for (const auto& [id, refusal] :
       {std::pair("0", "Level id must between 1-10000000"), {"3", "Level 3 already exist"}}) {
    Click("Tools/New");
    Enter(id);
    EXPECT_TRUE(Shows(refusal));
  }
  // The dialog proposes the id after the last one. With levels 1 to 5 present that is 6.
  Click("Tools/New");
  Answer("OK");
  EXPECT_EQ(LevelDataProxy::Get()->CurrentLevelId(), 6);
  Services::ShowView<LELevelListPanel>();
  Select(3);
  EXPECT_FALSE(Window().delBtn->Interactable());
  Click("SaveAs");
  Enter("6");
  // Level 6 exists already, so saving over it takes a second consent.
  Answer("OK");
  EXPECT_EQ(FileOf(6), FileOf(3));

  Services::ShowView<LELevelListPanel>();
  Step();
  EXPECT_TRUE(Looks(6, NEW));
  Click("LevelButtons/Ai");
  EXPECT_TRUE(Shows("Level not found."));
  Click("DeleteLevel");
  Answer("OK");
  EXPECT_EQ(LevelRepo::Count(), 5);
  EXPECT_FALSE(IsShown("Preview") || IsShown("LevelButtons"));
  EXPECT_EQ(TextOf("LevelText"), "Select a level");
  Click("ClearAll");
  Answer("OK");
  // Clearing asks twice: after the first OK the five levels are still there.
  EXPECT_EQ(LevelRepo::Count(), 5);
  Answer("OK");
  EXPECT_EQ(LevelRepo::Count(), 0);

  Manage("CreateById");
  Click("LECreateLevelPanel/Cancel");
  Manage("CreateById");
  // Typed without clicking the field first, so the panel must put the cursor there, and must cope
  // with the blanks around the number.
  Testing::Keyboard::Type(" 41 ");
  Hit(KeyCode::Return);
  EXPECT_THAT(LevelRepo::Range(), ElementsAre(41));
}

TEST_F(LevelList, TheSelectionIsKeptInSightAndADamagedLevelCanBePulledAgain) {
  // Fifty-five more levels make the list longer than its window, so that a row can be out of sight
  // at all.
  for (int32_t id = 6; id <= 60; ++id) LevelRepository::SaveBinary(id, FileOf(1));
  LevelRepository::SaveBinary(2, "damaged");
  // The files were written past the proxy. It has to read the ids again, and the window to merge
  // them, before the rows appear.
  LevelDataProxy::Get()->LoadLocalLevelIds();
  Window().MergeRemoteLevelList();
  Step();
  Click("List/Content/ListItem");
  Click("Prev");
  EXPECT_TRUE(Shows("No Prev"));
  Click("Next");
  Click("LevelButtons/Edit");
  EXPECT_TRUE(IsShown("LELevelListPanel") && !IsShown("GridPreview"));
  // One error comes from showing the damaged level 2 and one from trying to open it.
  EXPECT_THAT(TakeErrors(), SizeIs(2));
  Press("LevelButtons/Pull");
  EXPECT_TRUE(IsShown("GridPreview"));
  EXPECT_EQ(Window().listView->ScrollPosition(), 0);

  Select(30);
  Click("Prev");
  EXPECT_EQ(TextOf("LevelText"), "Lv. 29");
  EXPECT_TRUE(RowOf(29) && !RowOf(20));
}

TEST_F(LevelList, ALevelThatCannotBeShownOrOpenedSaysWhy) {
  const auto file = Formats::Deserialize<gen::fbs::LevelMetaStructureT>(FileOf(1));
  file->Items->at(0)->Id = 4242;
  LevelRepository::SaveBinary(2, Formats::Serialize(*file));
  // Level 3 lacks its configuration as well as having the unknown element. Level 2 can still say
  // which element stops it, while level 3 does not get as far as a preview.
  file->Config = nullptr;
  LevelRepository::SaveBinary(3, Formats::Serialize(*file));

  Select(2);
  Click("LevelButtons/Edit");
  EXPECT_TRUE(Shows("Level 2 cannot be opened: element 4242"));
  Select(1);
  const float buttons = RectOf("Operations").y;
  Select(3);
  EXPECT_TRUE(Shows("Level 3 has no preview") && !IsShown("GridPreview"));
  EXPECT_EQ(RectOf("Operations").y, buttons) << "Next stays under the pointer";
  Select(1);
  EXPECT_TRUE(IsShown("GridPreview"));
  TakeErrors();
}

TEST_F(LevelList, AnErrorThatEndsAnActionIsToastedOnce) {
  const auto toasts = [] {
    return std::ranges::count_if(LevelEditor::Instance()->toastView->GetComponentsInChildren<TextGraphic>(),
                                 [](const auto& text) { return Text::Contains(text->Text(), "/6.bytes"); });
  };
  // Optional, so that the failure can be switched on and off in the middle of the test: it lasts
  // as long as the hook exists.
  std::optional<Files::FailureHook> full_disk;
  const auto fill_disk = [&] {
    full_disk.emplace([](FileOperation operation, std::string_view path) {
      // Reading still works. Writing or deleting the file of level 6 fails, and other files are
      // not affected.
      return operation != FileOperation::Read && path.ends_with("/6.bytes");
    });
  };
  const auto expect_one_toast = [&](std::string_view action) {
    // Gives a second toast for the same error time to appear before they are counted.
    StepFrames(3);
    EXPECT_EQ(toasts(), 1) << action;
    EXPECT_THAT(TakeErrors(), SizeIs(1)) << action;
    // Lets 4 seconds pass, 40 frames of 0.1, so that the toast is gone and the next action starts
    // its count from zero.
    StepFrames(40, 0.1f);
  };
  fill_disk();
  Click("Tools/New");
  Answer("OK");
  expect_one_toast("New");

  // Level 6 has to come into being first, or there would be nothing whose deletion could fail.
  full_disk.reset();
  Click("Tools/New");
  Answer("OK");
  fill_disk();
  Click("Bar/Levels");
  Click("DeleteLevel");
  Answer("OK");
  expect_one_toast("Delete");

  Click("CloseList");
  ClickAt(CellPoint(0, 0));
  Click("SaveLevelButton");
  expect_one_toast("Save, which tells of its error itself");
}

TEST_F(LevelList, AGalleryUploadFailsOnlyWhenItIsRefused) {
  const std::string path = "/api/m3/level/data/save_game_pic";
  // The first answer is no proper response record and still counts as a success. The second is one
  // with a code other than 0, and ends the batch at level 2.
  tool.Answer(path, {.body = "ok"}, 1);
  tool.Answer(path, {.body = Formats::Serialize(gen::fbs::LevelDataRespT{.Code = 7, .Message = "too large"})}, 1);
  Manage("OnPushAllGalleryClicked");
  EXPECT_TRUE(Shows("Push gallery of level 2 failed. too large"));
  EXPECT_TRUE(log.Contains("[1/5] success.") && !log.Contains("[2/5] success."));
  EXPECT_THAT(TakeErrors(), SizeIs(1));
}

TEST_F(LevelList, ABatchGoesOnWithTheWindowClosedAndEndsAtAFailure) {
  for (const int32_t id : {1, 2, 3}) LevelDataProxy::Get()->SetLocalSaveTime(id);
  LevelDataProxy::Get()->DeleteLocalVersion(5);
  Window().MergeRemoteLevelList();
  // The first push fails once. The batch stops there, so levels 2 and 3 are not sent, and a single
  // pull works right afterwards.
  tool.Fail(kSave, 500, 1);
  Manage("ZMgrToolPushModified");
  Select(4);
  Press("LevelButtons/Pull");
  EXPECT_THAT(PushedIds(), ElementsAre(1));
  EXPECT_THAT(TakeErrors(), Contains("PushLevelCommand Fail"));

  Click("ManagerTool");
  // Clicked without waiting for the server, so that the window is hidden while the batch is still
  // running.
  Click("ZMgrToolPushModified");
  Window().Hide();
  WaitForServer();
  // The first 1 is the attempt that failed. The second run sends all three modified levels, and
  // level 5, which has no local version, is not among them.
  EXPECT_THAT(PushedIds(), ElementsAre(1, 1, 2, 3));
  EXPECT_FALSE(IsShown("LELevelListPanel"));
}

TEST_F(LevelList, TheManagersToolsReachTheServerTheStorageAndTheDisk) {
  Manage("ZMgrToolOssPutOne");
  EXPECT_TRUE(Shows("Select level first."));
  Click("CloseManager");
  Select(4);
  Manage("ZMgrToolOssPutFromSelect");
  // Starts at the selected level and goes on to the last, hence 4 and 5.
  EXPECT_THAT(Files::List(servers.DataPath("s3/m3/level_repo")), ElementsAre("4_v1.bytes", "5_v1.bytes"));

  Manage("OnPushFromGalleryClicked");
  Enter("2, 3");
  StepFrames(2, 0.6f);
  WaitForServer();
  EXPECT_THAT(tool.Requests("/api/m3/level/data/save_game_pic"), SizeIs(2));
  Manage("OnSaveOneGalleryClicked");
  EXPECT_TRUE(Files::Exists("Temp/_Capture.jpg"));

  // Forces a second version of level 4 though nothing has changed, so that there is an older one
  // to go back to.
  Manage("OnForcePush");
  Manage("ZMgrToolPullLastHistory");
  EXPECT_EQ(LevelDataProxy::Get()->GetLevelLocalVersion(4).version, 1);
  Manage("PullVersion");
  Enter("2");
  // The old version 1 now lies in the folder and differs from the server's newest, which counts as
  // a local change. That is why pulling version 2 asks.
  Answer("OK");
  EXPECT_EQ(LevelDataProxy::Get()->GetLevelLocalVersion(4).version, 2);
  EXPECT_TRUE(Looks(4, NO_CHANGE));

  Manage("LogBoard");
  EXPECT_TRUE(Shows("Please input item id"));
  Type("ItemId", "15");
  // A letter is not accepted as an id, and the 15 stays for the report and its file name.
  Type("ItemId", "x");
  Manage("LogBoard");
  EXPECT_EQ(Get<InputField>("ItemId").Text(), "15");
  EXPECT_THAT(Files::ReadText(LEPathUtility::GetEditorRootPath() + "/log_board_has_15.csv"), StartsWith("1,(1)["));
  Manage("ZMgrToolReSaveLevels");
  EXPECT_TRUE(log.Contains("Compare level 5"));
}

TEST_F(LevelList, TheBoardBehindTheListFollowsItsFile) {
  Change(1);
  Click("CloseList");
  EXPECT_TRUE(Get<Button>("UndoButton").Interactable()) << "its own save is no reason to read it again";
  Click("Bar/Levels");
  Press("LevelButtons/Pull");
  Answer("OK");
  Click("CloseList");
  // Compared as JSON, so that the board in memory and the level on disk are judged by their
  // content.
  EXPECT_EQ(Level().SerializeToJson(1), LevelDataProxy::DeserializeLevelMetaFbs(1)->SerializeToJson(1));

  Click("Bar/Levels");
  Click("Tools/New");
  Answer("OK");
  Click("Bar/Levels");
  Click("DeleteLevel");
  Answer("OK");
  Click("CloseList");
  // There are no edits to save, but the file was deleted behind the board, so saving has to write
  // it again.
  Click("SaveLevelButton");
  EXPECT_NE(LevelRepo::Find(6), nullptr) << "unchanged, but its file is gone";
}

TEST_F(LevelList, APullBehindTheBoardReopensItsLevelButAsksBeforeDroppingEdits) {
  const auto colleague_pushes = [&](int32_t sample) {
    PushAsColleague(1, sample);
    EditorBus::Notify<PullLevelListCommand>(true);
    WaitForServer();
  };
  const auto board_is_its_file = [] {
    return Level().SerializeToJson(1) == LevelDataProxy::DeserializeLevelMetaFbs(1)->SerializeToJson(1);
  };
  Select(1);
  Click("LevelButtons/Edit");
  colleague_pushes(2);
  // The board had no edits, so it took over the second sample, with its 25 moves, without a
  // question.
  EXPECT_EQ(Level().config->move, 25);

  ClickAt(CellPoint(3, 4));
  colleague_pushes(1);
  EXPECT_TRUE(Shows("discard your unsaved edits?"));
  Answer("Cancel");
  // Cancel keeps the board with its edit, still on the second sample, although the file has
  // already been replaced.
  EXPECT_TRUE(LevelDataProxy::Get()->HasChange() && Level().config->move == 25);
  colleague_pushes(3);
  Answer("OK");
  EXPECT_TRUE(!LevelDataProxy::Get()->HasChange() && board_is_its_file());

  Click("Bar/Config");
  Settle();
  colleague_pushes(1);
  // While the rules are being edited the reload has to wait, as it would take the level away from
  // under the dialog. Saving there lets the question come, and OK then reopens the level from its
  // file.
  EXPECT_FALSE(board_is_its_file()) << "the dialog still edits the old rules";
  LevelEditor::Instance()->GetComponentInChildren<LEConfigMainPanel>()->OnSaveBtnClicked();
  Settle();
  Answer("OK");
  EXPECT_TRUE(board_is_its_file());

  Click("Bar/Levels");
  // The level behind the list is replaced. The board follows, but must not push itself in front of
  // the list.
  LevelDataProxy::Get()->SaveChanges({{1, FileOf(2)}});
  EXPECT_TRUE(IsShown("LELevelListPanel") && board_is_its_file());
}

TEST_F(LevelList, TheOpenLevelIsSelectedAtFirstAndThePushedPictureIsOfWhicheverIs) {
  Select(2);
  Click("LevelButtons/Edit");
  Click("Bar/Levels");
  Select(1);
  Click("CloseList");
  Click("Bar/Levels");
  // Level 1 was selected last, but the list opens on the level that is on the board.
  EXPECT_EQ(TextOf("LevelText"), "Lv. 2");
  Select(1);
  Manage("OnForcePush");
  const auto record = Formats::Deserialize<gen::fbs::LevelDataT>(tool.Requests(kSave).at(0).body);
  EXPECT_EQ(Texture2D::Decode(Text::FromBase64(*record->Pic))->Width(), 7 * 50) << "level 2 has nine columns";
}

TEST_F(LevelList, ALevelThatIsNewerOnTheServerShowsSoUntilItHasArrived) {
  PushAsColleague(3, 1);
  // A conflict on level 2 makes PullAll ask. Cancelling leaves level 3 known to be newer but not
  // yet fetched.
  Change(2);
  Press("PullAll");
  Answer("Cancel");
  EXPECT_TRUE(Looks(3, REMOTE_NEWWER));

  // The list still arrives but the levels do not, once. Neither mark may change then, and the next
  // pull has to make up for it.
  tool.Fail("/api/m3/level/data/getLevelSet_fb", 500, 1);
  Press("PullAll");
  Answer("OK");
  EXPECT_TRUE(Shows("The levels could not be fetched.") && Looks(3, REMOTE_NEWWER) && Looks(2, LOCAL_NEWWER));
  EXPECT_THAT(TakeErrors(), SizeIs(1));
  Press("PullAll");
  Answer("OK");
  EXPECT_TRUE(Looks(3, NO_CHANGE));
}

TEST_F(LevelList, PullingAnOldVersionAsksBeforeItDiscardsChanges) {
  Select(1);
  // Makes version 2 with the same content, so that version 1 becomes history that can be pulled.
  Manage("OnForcePush");
  Change(1);
  const Bytes edited = FileOf(1);
  Manage("ZMgrToolPullLastHistory");
  Answer("Cancel");
  Manage("PullVersion");
  Enter("1");
  Answer("Cancel");
  EXPECT_EQ(FileOf(1), edited);
  Manage("ZMgrToolPullLastHistory");
  Answer("OK");
  EXPECT_EQ(FileOf(1), Testing::SampleLevel(1));
}

TEST_F(LevelList, AnOldVersionIsBroughtBackByPullingAndPushingIt) {
  Change(1);
  Press("LevelButtons/Push");
  Manage("PullVersion");
  Enter("1");
  Click("CloseManager");
  // The folder holds an older version than the server, which is shown as a local change. Otherwise
  // the next pull would fetch version 2 again without asking.
  EXPECT_TRUE(Looks(1, LOCAL_NEWWER));
  Press("PullAll");
  EXPECT_TRUE(Shows("Conflicted! Replace with remote?\nLevels:1"));
  Answer("Cancel");
  Press("LevelButtons/Push");
  // The old content is pushed as a new version: 1 was the sample, 2 the edit, and 3 is the sample
  // again.
  EXPECT_EQ(LevelDataProxy::Get()->GetLevelLocalVersion(1).version, 3);
  EXPECT_EQ(Files::Read(servers.DataPath("s3/m3/level_repo/1_v3.bytes")), Testing::SampleLevel(1));
}

TEST_F(LevelList, TheManagersPushOfAllTakesAnOldVersionButNoLevelThatAColleagueHasPushed) {
  // Both levels reach version 2 on the server and go back to version 1 in the folder. After that
  // only level 2 gets a further version from a colleague.
  for (const int32_t id : {1, 2}) {
    Select(id);
    Manage("OnForcePush");
    Manage("PullVersion");
    Enter("1");
    Click("CloseManager");
  }
  LevelDataProxy::Get()->OnEditorStart();
  PushAsColleague(2, 3);
  tool.ForgetRequests();
  Press("PullAll");
  Answer("Cancel");
  EXPECT_TRUE(Looks(1, LOCAL_NEWWER) && Looks(2, REMOTE_NEWWER));
  // The edit hides the colleague's version behind the mark of a local change. The push of all must
  // still leave level 2 out, as it would bury what the colleague has pushed.
  Change(2);
  EXPECT_TRUE(Looks(2, LOCAL_NEWWER));
  Manage("ZMgrToolPushModified");
  EXPECT_THAT(PushedIds(), ElementsAre(1));
}

TEST_F(LevelList, ASilentServerKeepsNobodyFromTheLocalLevels) {
  // A local change is what makes an arriving list ask, so a question that comes at the wrong time
  // would be seen.
  Change(2);
  DestroyImmediate(LevelEditor::Instance()->GetObject());
  tool.Hold();
  LevelEditor::OnReturnEditor();
  StepFrames(3);
  EXPECT_TRUE(IsShown("LEWaitingView")) << "a list that comes soon would interrupt";
  // Steps of a whole second carry the clock to the point where the editor gives up waiting and
  // lets the designer work.
  ASSERT_TRUE(StepUntil([] { return !IsShown("LEWaitingView"); }, 1));
  Change(1);
  const Bytes edited = FileOf(1);
  Click("LevelButtons/Test");
  // Signing in while the first list is still on its way could ask for a second one. Once the
  // answers are released, no question may interrupt the designer.
  EditorBus::Notify<FirstAuthCommand>(true);
  Click("BackToEditor");
  tool.Release();
  WaitForFirstList();
  Settle();
  EXPECT_FALSE(IsShown("LEAlertView")) << "of two lists, the second would ask";
  EXPECT_TRUE(Looks(1, LOCAL_NEWWER) && Looks(3, NO_CHANGE));
  EXPECT_EQ(FileOf(1), edited);
}

TEST_F(LevelList, SigningInAgainFetchesTheListThatTheFirstTokenDidNotGet) {
  DestroyImmediate(LevelEditor::Instance()->GetObject());
  // The file holds the account and below it the token, which the server no longer accepts.
  Files::Write(AuthProxy::AuthFilepath(), "designer\nexpired");
  LevelEditor::OnReturnEditor();
  Step();
  WaitForServer();
  EXPECT_TRUE(Shows("Authentication failed."));
  EXPECT_FALSE(Window().pullAllBtn->Interactable());

  AuthProxy::Get()->OnAuthSuccess(Servers::IdentityProvider::CodeFor(servers, "designer"));
  // Pulling becomes possible once the list has arrived, which shows that signing in has fetched
  // it.
  ASSERT_TRUE(StepUntil([&] { return Window().pullAllBtn->Interactable(); }));
  WaitForServer();
  Files::Write(AuthProxy::AuthFilepath(), "designer\nexpired");
  AuthProxy::Get()->LoadAuthentication();
  Select(1);
  Manage("OnForcePush");
  EXPECT_TRUE(Shows("Push of level 1 failed. Authentication failed."));
  TakeErrors();
}

TEST_F(LevelList, ALevelIsFoundByEnterLeftByASwipeAndPlayed) {
  Type("FindId", "3");
  Hit(KeyCode::Return);
  const auto swipe = [&](float up) {
    const Vector2 start = RectOf("Preview").Center();
    Testing::Mouse::Press(start);
    // The pointer moves in four parts with a frame for each, so the window sees a drag and not a
    // jump.
    for (const float part : {0.0f, 0.3f, 0.6f, 1.0f}) {
      Testing::Mouse::MoveTo(start + Vector2{0, up * part});
      StepFrames(1, 0.05f);
    }
    Testing::Mouse::Release(start + Vector2{0, up});
    Step();
    return TextOf("LevelText");
  };
  // Downwards leads to the level before, upwards to the one after.
  EXPECT_EQ(swipe(-120), "Lv. 2");
  EXPECT_EQ(swipe(120), "Lv. 3");
  Click("LevelButtons/Test");
  EXPECT_THAT(TextOf("Facts"), HasSubstr("Level 3"));
  Click("BackToEditor");
  EXPECT_EQ(TextOf("LevelText"), "Lv. 3");
}

TEST_F(LevelList, TheFixedBatchesAndTheUploadsOfAllReachTheirLevels) {
  Manage("ZMgrToolOssPutAll");
  EXPECT_THAT(Files::List(servers.DataPath("s3/m3/level_repo")), SizeIs(5));
  Manage("OnPushAllGalleryClicked");
  Click("CloseManager");
  Select(2);
  Manage("OnPushSelGalleryClicked");
  // Five uploads from the batch of all levels and one for the selected level.
  EXPECT_THAT(tool.Requests("/api/m3/level/data/save_game_pic"), SizeIs(6));

  for (const int32_t id : {5744, 62100, 62101, 62298}) LevelRepository::SaveBinary(id, FileOf(1));
  LevelDataProxy::Get()->LoadLocalLevelIds();
  Window().MergeRemoteLevelList();
  Manage("ZMgrToolPushRange");
  Manage("ZMgrToolRePushByIds");
  // 62100 lies just outside the range and stays behind, while 62101 and 62298 go. The batch by ids
  // sends 5744 and stops at 5745, which has no file here.
  EXPECT_THAT(PushedIds(), ElementsAre(62101, 62298, 5744));
  EXPECT_TRUE(Shows("Push of level 5745 failed."));
  EXPECT_THAT(TakeErrors(), ElementsAre(StartsWith("Level 5745 cannot be pushed")));
}

TEST_F(LevelList, EachReportButtonWritesItsOwnFile) {
  Click("ManagerTool");
  // The id becomes part of two file names, those of LogSpawn and LogLevel.
  Type("ItemId", "4");
  for (const auto& [button, file] : {std::pair("LogElements", "elements"),
                                     {"LogAll", "log_all"},
                                     {"LogLevelNo2", "log_level_no2"},
                                     {"LogLevelHasLight", "log_has_light"},
                                     {"LogTarget101", "log_target_has_101"},
                                     {"LogLevelHasColorPot", "log_has_ColorPot2"},
                                     {"LogSpawn", "log_Spawn_has_4"},
                                     {"LogLevel", "log_Level_has_4"}}) {
    Manage(button);
    EXPECT_TRUE(Files::Exists(Format("{0}/{1}.csv", LEPathUtility::GetEditorRootPath(), file))) << button;
  }
}

TEST_F(LevelList, OutsideLevelsAreConvertedCopiedAndModifiedFromTheButtons) {
  Manage("ZMgrToolConvertForeignLevels");
  EXPECT_TRUE(Shows("ql2m3/m3/1.json")) << "the manager is told what is missing";
  EXPECT_THAT(TakeErrors(), SizeIs(1));

  const LevelPtr outside = FlatBuffersHelp::Deserialize(FileOf(1));
  outside->ReplaceItem(2, 5);
  for (int32_t number = 1; number <= 150; ++number) home.Write(Format("ql2m3/m3/{0}.json", number), ToJson(*outside));
  Manage("ZMgrToolConvertForeignLevels");
  EXPECT_THAT(Files::List("../quillet_levels"), SizeIs(149));
  Manage("ZMgrToolConvertForeignLevelsAndCopy");
  EXPECT_THAT(LevelRepo::Range(2001, 2150), SizeIs(150));
  Manage("ZMgrToolModify");
  Manage("LogSomethings");
  EXPECT_TRUE(log.Contains("NO contain 2: ") && !log.Contains(",2150"));

  // Moves the content directory three folders below the home, so that a path leading upwards from
  // it ends at the snapShot folder written next.
  Device::Settings().content_directory = home.Path() + "/a/b/content";
  home.Write("snapShot/AddStep.json", "[[1, 9, 5]]");
  Manage("ZMgrToolAddStep");
  EXPECT_EQ(FlatBuffersHelp::DeserializeStep(FileOf(9)), 25);

  // Clicked without waiting for the end, as the waiting view is still up when the first file has
  // been written.
  Click("ZMgrToolSaveForeignLevels");
  EXPECT_TRUE(StepUntil([] { return Files::Exists("../quillet_levels/ql_2.bytes"); }));
  EXPECT_TRUE(IsShown("LEWaitingView"));
}

TEST_F(LevelList, TheSeriesReplacementSkipsALevelThatDoesNotOpen) {
  LevelDataProxy::Get()->SaveChanges({{1062, FileOf(1)}, {1063, "damaged"}});
  Manage("RefreshForeignLevel");
  // Waits for both outcomes, since the damaged level is reported and the good one pushed
  // independently of each other.
  ASSERT_TRUE(StepUntil([&] { return log.Contains("Level 1063 cannot be opened") && !PushedIds().empty(); }, 0.1f));
  WaitForServer();
  EXPECT_THAT(PushedIds(), ElementsAre(1062));
  EXPECT_EQ(FlatBuffersHelp::DeserializeStep(FileOf(1062)), 25) << "the outside level 62 is the second sample";
  // The level that could not be opened keeps its bytes and is not overwritten by the replacement.
  EXPECT_EQ(FileOf(1063), "damaged");
  EXPECT_THAT(TakeErrors(), Contains(HasSubstr("Level 1063 cannot be opened")));
}

}  // namespace
}  // namespace Match3Editor
