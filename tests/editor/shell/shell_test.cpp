/*
 * Plays a designer at the whole editor with simulated pointer, keys and clock, and reads the
 * outcome from the scene and from LevelDataProxy. The cases cover the trips between game, editor
 * and test play, then pictures, dialogs, toasts, imports, web requests and sign-in. Popups,
 * imports and requests answer later than the call that starts them, so a test steps frames or
 * waits before it looks. Script functions and server answers are replaced where a case needs a
 * failure.
 */
#include <gmock/gmock.h>

#include "editor/model/state/editing_commands.h"
#include "editor/model/state/level_data_proxy.h"
#include "editor/remote/feedback.h"
#include "editor/shell/capture.h"
#include "editor/shell/dialogs/dialogs.h"
#include "editor/shell/dialogs/le_waiting_view.h"
#include "editor/shell/dialogs/toast_view.h"
#include "editor/shell/level_editor.h"
#include "editor/shell/panel_interfaces.h"
#include "editor/shell/services.h"
#include "editor/shell/view_objects.h"
#include "editor/shell/widgets/detail_edit.h"
#include "editor/shell/widgets/number_editor.h"
#include "platform/base/browser.h"
#include "platform/base/json.h"
#include "platform/input/input.h"
#include "platform/render/screen.h"
#include "platform/render/texture.h"
#include "platform/scene/content.h"
#include "platform/ui/canvas_group.h"
#include "platform/ui/controls/recycling_list.h"
#include "tests/support/display/pixels.h"
#include "tests/support/editor/editor_test.h"
#include "tests/support/editor/sample_levels.h"

namespace Match3Editor {

using namespace Engine;

namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using Testing::IsColor;
using Shell = Testing::EditorTest;

constexpr Color kBlueGem{59 / 255.0f, 130 / 255.0f, 246 / 255.0f, 1};

TEST_F(Shell, TheGameOpensTheEditorAndGetsTheScreenBack) {
  StartGame();
  Click("Samples/editor");
  Step();
  EXPECT_TRUE(IsShown("Palette/Blue"));
  EXPECT_FALSE(IsShown("EditorCamera"));
  const auto state = LevelDataProxy::Get();

  LevelEditor::OnReturnGame();
  Step();
  Click("Restart");
  FinishRestart();
  Step();
  Click("Samples/editor");
  EXPECT_TRUE(IsShown("Palette"));
  // The same proxy has to come back, not an equal one, so the editor's state lives through a
  // restart of the game.
  EXPECT_EQ(LevelDataProxy::Get(), state);

  // Leaving the editor keeps its proxy, whereas destroying it must take the proxy off the bus.
  DestroyImmediate(LevelEditor::Instance()->GetObject());
  EXPECT_FALSE(EditorBus::HasProxy("LevelDataProxy"));
}

TEST_F(Shell, ASoftRestartLeavesAWayBackToAnEditorThatWasTheFirstScene) {
  EditLevel(1);
  // This edit is never saved during the loop, so the Modified mark shows after each round whether
  // it survived.
  ClickAt(CellPoint(1, 1));
  // The unary plus turns the lambda into a plain function pointer; the braced list needs one type
  // for both ways out.
  for (const auto leave : {&LevelEditor::OnReturnGame, +[] { LevelEditor::OnTestLevel(1); }}) {
    leave();
    Step();
    RunInGame("LumoKit.Bridge.RequestSoftRestart('Developer')");
    FinishRestart();
    Step();
    EXPECT_FALSE(IsShown("LaunchPicture") || IsShown("EditorBoard"));
    Click("Samples/editor");
    EXPECT_TRUE(IsShown("Modified"));
  }

  // The editor's listeners are the host's own, and must outlive the scripts'.
  Click("SaveLevelButton");
  EXPECT_FALSE(IsShown("Modified"));
  Click("Bar/Levels");
  EXPECT_GT(Named("LELevelListPanel")->GetComponentInChildren<RecyclingList>()->ShownCount(), 0);
}

TEST_F(Shell, TestPlaySavesAndHandsTheOptionsToTheScripts) {
  EditLevel(2);
  // The edit gives the test play something to save, which the HasChange check below relies on.
  ClickAt(CellPoint(4, 0));
  Click("MaximumPropToggle");
  Click("SuperBombToggle");
  Get<Toggle>("V4Toggle").SetIsOn(true);
  // The offset 3 and the curve values 1 and 2.5 come back in the Facts text as "step offset 3" and
  // "curve 1 2.5".
  EditorBus::Notify(Notifications::UseStepEnableChanged,
                    std::make_shared<UseStepData>(true, 3, MakeList({1.0f, 2.5f})));
  Get<Button>("TestLevelButton").OnClick.Invoke();
  Step();
  EXPECT_FALSE(IsShown("Palette"));
  EXPECT_FALSE(LevelDataProxy::Get()->HasChange());
  EXPECT_THAT(TextOf("Facts"), HasSubstr("25 moves  ·  all boosters  ·  super bomb  ·  step offset 3  ·  curve 1 2.5"));
  Testing::Screenshot().Save("editor_test_play");

  Click("BackToEditor");
  EXPECT_EQ(TextOf("LevelName"), "Lv. 2");
  EXPECT_FALSE(RunInGame("return LumoKit.Bridge.OnTestLevel_Recover(2)").AsBool());
  TakeErrors();
  // Lua treats 1 as true, and false and nil as false, so the bridge has to follow truthiness
  // rather than ask for a boolean. The doubled braces in the format come out as single ones.
  for (const auto& [result, restored] : {std::pair("1", true), {"false", false}, {"nil", false}}) {
    RunInGame(Format("EGAppFlow = {{ TryLevelEditorRestore = function() return {0} end }}", result));
    EXPECT_EQ(RunInGame("return LumoKit.Bridge.OnTestLevel_Recover(2)").AsBool(), restored) << result;
  }
  RunInGame("LumoKit.Bridge.OnReturnEditor()");
  // Without this table the launch throws, and the editor must still be on the screen afterwards.
  RunInGame("EDITOR_GAME = nil");
  EXPECT_THROW(LevelEditor::OnTestLevel(2), MissingMethodError);
  EXPECT_TRUE(IsShown("Palette"));

  LevelEditor::OnReturnGame();
  Step();
  EXPECT_TRUE(IsShown("Samples/editor"));
}

TEST_F(Shell, PicturesShowTheLevelAsTheGameAndThePreviewDrawIt) {
  EditLevel(1);
  // The editor hides as soon as the capture begins and returns when the picture is done, so both
  // states are checked around the 1.2 seconds of frames.
  const auto capture = Services::CaptureGameViewAsync(1);
  EXPECT_FALSE(IsShown("Palette"));
  StepFrames(12, 0.1f);
  const auto game = capture.Result();
  EXPECT_THAT((std::array{game->Width(), game->Height()}), ElementsAre(360, 640));
  // Cells are 48 pixels here, and the one above the middle is blue.
  EXPECT_THAT(game->GetPixel32(180, 320 + 48), IsColor(kBlueGem));
  EXPECT_TRUE(IsShown("Palette"));

  const auto preview =
      Instantiate(Resources::Library().LoadTemplate("editor/widgets/grid_preview"), Named("Windows")->GetTransform());
  const LevelPtr level = LevelDataProxy::DeserializeLevelMetaFbs(4);
  // The second call removes the page that moved up into place 0.
  level->DeletePage(0);
  level->DeletePage(0);
  level->Set(8, 0, "elements", MakeItem(1), 0);
  preview->GetComponent<GridPreview>()->Sync(GridSyncData::FromLevelMeta(*level));
  Step();
  const auto edit = Services::CaptureEditView(nullptr, BoxOf(preview), {9, 11});
  EXPECT_THAT((std::array{edit->Width(), edit->Height()}), ElementsAre(450, 550));
  // 450 by 550 pixels for 9 by 11 cells makes 50 per cell. Pixel (425, 525) is thus the middle of
  // column 8 in the topmost row, since y grows upwards, and that is cell (8, 0) set above.
  EXPECT_THAT(edit->GetPixel32(425, 525), IsColor(kBlueGem));

  // An empty function sets up no camera, so the capture fails after the editor was hidden.
  RunInGame("function CAPTURE_LEVEL() end");
  EXPECT_THROW(Services::CaptureGameView(1), InvalidOperationError);
  EXPECT_TRUE(IsShown("Palette")) << "without a camera the editor still comes back";
}

TEST_F(Shell, DialogsAnswerOnceAndGo) {
  EditLevel(1);
  const auto below = LEInputView::Popup("Name");
  const auto above = LEInputView::Popup("Level", "1 to 99", "7", InputContentType::IntegerNumber);
  Settle();
  Testing::Screenshot().Save("editor_input");
  // The newest dialog is the last child of Windows, so this is the one asking for a level.
  const Ref<LEInputView> top = Named("Windows")->GetTransform().Children().back()->GetComponent<LEInputView>();
  top->OnButtonOK();
  // The second answer comes before the dialog is gone and must not replace the first: the result
  // stays "7".
  top->OnButtonCancel();
  Step();
  EXPECT_EQ(above.Result(), "7");
  // With the upper dialog gone, this path finds the lower one, which was given no hint to show.
  EXPECT_FALSE(IsShown("LEInputView/Info"));
  Hit(KeyCode::Escape);
  EXPECT_EQ(below.Result(), std::nullopt);
  const auto typed = LEInputView::Popup("Name", "Ann");
  Settle();
  Hit(KeyCode::Return);
  EXPECT_EQ(typed.Result(), "Ann");

  // Without an unsaved edit the Levels button would open the list and ask nothing.
  ClickAt(CellPoint(1, 1));
  Click("Bar/Levels");
  Hit(KeyCode::Return);  // The button behind the question must not ask it a second time.
  Settle();
  EXPECT_EQ(TextOf("LEAlertView/Message"), "Quit?\nAll changes will not be saved");
  Click("LEAlertView/Cancel");
  EXPECT_FALSE(IsShown("LEAlertView"));
}

TEST_F(Shell, QuestionsAndToastsStayInsideTheWindowWhateverTheirText) {
  Screen::SetResolution(1280, 720, false);
  EditLevel(1);
  std::string huge;
  while (huge.size() < 2'000'000) huge += "1001,1002,1003,\n<size=90>关卡</size>";
  // A part passes if its box lies within 1280 by 720 and its text was cut to under a hundredth of
  // the huge one, which is about 20,000 bytes.
  const auto expect_inside = [&](Ref<Component> part) {
    const Rect rect = BoxOf(part).WorldRect();
    EXPECT_TRUE(rect.x >= 0 && rect.y >= 0 && rect.XMax() <= 1280 && rect.YMax() <= 720) << part->Name();
    EXPECT_LT(part->GetComponentInChildren<TextGraphic>()->Text().size(), huge.size() / 100);
  };

  const auto answer = LEAlertView::Popup(huge);
  // Every fourth toast is huge, beginning with 0. The last, 39, is short, so its text can be
  // compared exactly.
  for (int32_t i = 0; i < 40; ++i) Services::ShowError(i % 4 == 0 ? huge : ToText(i));
  Settle();
  Testing::Screenshot().Save("editor_long_texts");
  const auto toasts = Named("ToastView")->GetComponentsInChildren<ToastItem>();
  for (const Ref<ToastItem> toast : toasts) expect_inside(toast);
  EXPECT_EQ(toasts.back()->text->Text(), "39");
  expect_inside(Named("LEAlertView/Main")->GetTransform());
  Wheel("LEAlertView/Question", -10000);
  // Scrolled to the end, the message's lower edge meets that of its frame, so the end of the text
  // can be reached.
  EXPECT_NEAR(RectOf("LEAlertView/Message").y, RectOf("LEAlertView/Question").y, 1);
  Click("LEAlertView/OK");
  EXPECT_EQ(answer.Result(), "OK");
}

TEST_F(Shell, AnImportAsksForANumberAndSaysHowItEnded) {
  EditLevel(1);
  // Goes through the whole import dialog and returns once the waiting overlay is gone, when the
  // toast can be read.
  const auto import = [&](const std::string& number) {
    Click("Bar/Import");
    Settle();
    Type("LEInputView/Input", number);
    Click("LEInputView/OK");
    ASSERT_TRUE(StepUntil([] { return !IsShown("LEWaitingView"); }));
  };
  import("999999");
  EXPECT_THAT(TextOf("Toast"), HasSubstr("Load QL Lv.999999 error, "));
  EXPECT_FALSE(LevelDataProxy::Get()->HasChange());

  // Lets the error toast run out in 3.2 seconds, so that the next lookup of Toast finds the new
  // one.
  StepFrames(32, 0.1f);
  import("4");
  EXPECT_EQ(TextOf("Toast"), "Import QL Lv.4 success");
  EXPECT_EQ(TextOf("LevelName"), "Lv. 1") << "the level that Save will replace";
  EXPECT_EQ(Level().PageCount(), 3);
  // The import is a single step for undo: one click brings back the level with one page.
  Click("UndoButton");
  EXPECT_EQ(Level().PageCount(), 1);
}

TEST_F(Shell, ElementPicturesComeFromAPool) {
  EditLevel(1);
  const auto coin = Services::CreateElement(29);
  Services::RecycleElement(coin);
  // NewElement passes over the pooled coin, while CreateElement hands that same object out again.
  EXPECT_NE(Services::NewElement(*MakeItem(29)), coin);
  EXPECT_EQ(Services::CreateElement("Coin"), coin);
  EXPECT_EQ(Services::CreateElement("no such element")->Name(), "??");
  EXPECT_EQ(Services::CreateElement(404), nullptr);
  const auto target = Services::NewElementTarget(coin->GetTransform(), 29);
  EXPECT_EQ(target->GetComponent<DetailEdit>()->ItemImage->Sprite()->Name(), "coin");
}

TEST_F(Shell, TheOverlayCountsItsHoldsAndToastsFadeAndAreUsedAgain) {
  EditLevel(1);
  // A Hide without a Show must not count below zero, or the following Show would only bring the
  // count back to zero and leave the overlay hidden.
  LEWaitingView::Hide();
  LEWaitingView::Show();
  {
    // The hold raises the count from 1 to 2 and gives it back at the end of the block, so the
    // overlay stays for the first Show.
    const WaitingHold second;
  }
  EXPECT_TRUE(IsShown("LEWaitingView"));
  LEWaitingView::Hide();
  EXPECT_FALSE(IsShown("LEWaitingView"));

  Services::ShowToast("first");
  const Ref<CanvasGroup> row = Named("Toast")->GetComponent<CanvasGroup>();
  // The toast is fully opaque at 2.3 seconds, fading at 2.7 and gone at 3.1.
  StepFrames(23, 0.1f);
  EXPECT_EQ(row->Alpha(), 1);
  StepFrames(4, 0.1f);
  EXPECT_LT(row->Alpha(), 0.9f);
  StepFrames(4, 0.1f);
  EXPECT_FALSE(IsShown("Toast"));
  Services::ShowError("second");
  // The row kept from the first toast now carries the second in red, which proves that it was used
  // again.
  EXPECT_EQ(row->GetComponentInChildren<TextGraphic>()->Color(), Color::Red());
}

TEST_F(Shell, ANumberEditorKeepsToItsLimitsAndItsScale) {
  EditLevel(1);
  const auto object =
      Instantiate(Resources::Library().LoadTemplate("editor/widgets/number_editor"), Named("Windows")->GetTransform());
  object->SetName("Number");
  NumberEditor& editor = *object->GetComponent<NumberEditor>();
  std::vector<int32_t> finished;
  editor.onEditFinish = [&](int32_t value) { finished.push_back(value); };
  // The limits are 0 to 5 and the scale is 1, 3, 6. From 3 the next mark is 6, cut to 5; another
  // increase reports nothing. The three decreases report 3, 1 and 1, as the scale has no mark
  // below 1.
  editor.SetNumber(3, 0, 5, {{1, 3, 6}});
  Step();
  for (const char* arrow : {"Increase", "Increase", "Decrease", "Decrease", "Decrease"})
    Click(Format("Number/{0}", arrow));
  // One step below the largest value, an increase must land on it and not run past.
  editor.SetNumber(NumberEditor::kNoLimit - 1, 0, NumberEditor::kNoLimit);
  Click("Number/Increase");
  // The two entries add a single report between them: 0, the lower limit, in place of -4.
  for (const char* text : {"-", "-4"}) {
    Type("Number/Input", text);
    Hit(KeyCode::Return);
  }
  EXPECT_THAT(finished, ElementsAre(5, 3, 1, 1, NumberEditor::kNoLimit, 0));
}

TEST_F(Shell, RequestsAreTriedThreeTimesAndSilenceIsNoSuccess) {
  EditLevel(1);
  Servers::Host& host = servers.GetHost("identity");
  const auto get = [&] {
    // Left empty until the callback runs, so a request that never answers is not mistaken for the
    // success code 0.
    std::optional<int32_t> code;
    Services::HttpGet(host.Origin() + "/", [&](int32_t result, const std::string&) { code = result; });
    EXPECT_TRUE(StepUntil([&] { return code.has_value(); }));
    return code;
  };
  // Five failures are shared by two requests: the first uses three tries and ends with 503, the
  // second meets the last two and succeeds on its third try.
  host.Fail("/", 503, 5);
  EXPECT_EQ(get(), 503);
  EXPECT_EQ(get(), 0);
  std::optional<std::string> posted;
  host.Answer("/", {200, "taken"}, 1);
  Services::HttpPost(host.Origin() + "/", "{}", [&](int32_t, const std::string& text) { posted = text; });
  ASSERT_TRUE(StepUntil([&] { return posted.has_value(); }));
  EXPECT_EQ(posted, "taken");
  EXPECT_EQ(host.Requests().back().headers.Get("Content-Type"), "application/json");
  host.SetDown(true);
  EXPECT_EQ(get(), -1);
  // One error for each request that failed for good, the 503 and the -1; tries that were later
  // made good leave none.
  EXPECT_EQ(TakeErrors().size(), 2u);
}

TEST_F(Shell, ADesignerSignsInThroughTheBrowserAndOutWithTwoPresses) {
  // Port 0 lets the system choose a free port. The listener is a temporary and closes at the end
  // of the line, which leaves the port to the sign-in.
  servers.SetSetting("signIn.port", LoopbackListener(0, {}).Port());
  const Deployment::Override settings(servers.Settings());
  // Fetching the address plays the part of a browser that opens the page. It must be in place
  // before the button is clicked.
  const Browser::Override browser([](const std::string& url) { Fetch({.url = url}); });
  StartEditor();
  EXPECT_EQ(TextOf("AuthView/State"), "No Author ...");
  Testing::Screenshot().Save("editor_sign_in");
  Click("AuthView/OperationButton");
  ASSERT_TRUE(StepUntil([] { return Get<Button>("PullAll").Interactable() && !IsShown("LEWaitingView"); }));
  EXPECT_FALSE(IsShown("AuthView"));

  Services::ShowView<UINode>("AuthView");
  Step();
  Click("AuthView/OperationButton");
  EXPECT_EQ(TextOf("AuthView/State"), "Current Author:\ndesigner");
  // The first press only shows who is signed in; it takes this second one to sign out.
  Click("AuthView/ConfirmButton");
  EXPECT_EQ(TextOf("AuthView/OperationButton"), "Login");
  Click("AuthView/CloseButton");
  EXPECT_FALSE(IsShown("AuthView"));
}

TEST_F(Shell, WithoutABrowserTheDesignerSignsInByTheAddressOnTheScreen) {
  servers.SetSetting("signIn.port", LoopbackListener(0, {}).Port());
  const Deployment::Override settings(servers.Settings());
  const Browser::Override none([](const std::string&) { throw IoError("cannot start it"); });
  StartEditor();
  EXPECT_FALSE(IsShown("AuthView/Address"));
  Click("AuthView/OperationButton");
  Click("AuthView/CopyButton");
  // The copied address alone has to be enough to finish the sign-in that is still waiting.
  Fetch({.url = Clipboard::Text()});
  EXPECT_TRUE(StepUntil([] { return !IsShown("AuthView") && !IsShown("LEWaitingView"); }));
}

}  // namespace

}  // namespace Match3Editor
