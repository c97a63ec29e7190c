/*
 * Follows the game from its launch to the first script and checks the launch scene around it.
 * Several tests replace the entry script by one that records what was started, or hold back a
 * server to stop the launch at its remote gate. Others load scenes over the running game, pause
 * and quit it, or make scripts fail, and then read the log, the screen or the files in the home
 * folder. Replaced scripts and local settings have to be in place before the launch.
 */
#include "app/game_entry.h"
#include "core/kit/settings/scene_entry_values.h"
#include "editor/shell/level_editor.h"
#include "platform/base/files.h"
#include "platform/scene/application.h"
#include "platform/scene/scene_manager.h"
#include "platform/ui/text/font_text.h"
#include "script_api/audio_ext.h"
#include "services/support.h"
#include "tests/support/app/app_test.h"

namespace Match3 {
namespace {

using namespace Engine;
using testing::ElementsAre;
using testing::HasSubstr;

class LaunchTest : public Testing::AppTest {
 protected:
  // Each start function appends its name, and START_GAME its arguments too, to one global.
  // Starts() therefore shows which ran, how often and with what: "game0" is one call with 0, and a
  // second would give "game0game0".
  void RecordStarts() const {
    Patch("Bootstrap/main", R"(
      starts = ""
      function START_GAME(...) starts = starts .. "game" .. table.concat({...}) end
      function OTHER() starts = starts .. "other" end)");
  }
  static std::string Starts() { return RunInGame("return starts").ToString(); }
};

TEST_F(LaunchTest, TheSampleGameShowsTheLoginAndTheRevision) {
  StartGame();
  EXPECT_TRUE(StepUntil([] { return TextOf("Chat/Value").find(">connected") != std::string::npos; }));
  EXPECT_THAT(TextOf("Login/Value"), HasSubstr("logged in"));
  EXPECT_EQ(TextOf("Revision/Value"), "100");
  EXPECT_FALSE(IsShown("LaunchPicture"));
  // The check for missing assets means something just once the preload is over.
  EXPECT_TRUE(StepUntil([&] { return log.Contains("GameEntry.AssetPreload end"); }));
  EXPECT_FALSE(log.Contains("Groups/") || log.Contains("atlastp/")) << "a preloaded asset is missing";
}

TEST_F(LaunchTest, EverySampleOpensAndCloses) {
  StartGame();
  const auto buttons = Named("Samples")->GetTransform().Children();
  ASSERT_FALSE(buttons.empty());
  for (const Ref<Transform> button : buttons) {
    // A button whose sample module has no Open is passed over.
    if (!RunInGame("return require('Samples." + button->Name() + "').Open ~= nil").AsBool()) continue;
    Click("Samples/" + button->Name());
    StepFrames(10);
    // The editor covers the sample's frame, and its own windows cover its way back.
    if (button->Name() == "editor") {
      Match3Editor::LevelEditor::OnReturnGame();
      Step();
    } else {
      Click("Bar/Back");
    }
    // The errors are taken after each sample, so that a failure names the one that caused it.
    EXPECT_THAT(TakeErrors(), ElementsAre()) << button->Name();
  }
}

TEST_F(LaunchTest, TheStartFunctionRunsOnceWithZeroAfterTheLastGate) {
  RecordStarts();
  // With this host held, the remote gate stays closed while the others open, which the awaited log
  // line shows.
  servers.GetHost("tool").Hold();
  Launch();
  ASSERT_TRUE(
      StepUntil([&] { return log.Contains("wait assetApi=True assetApply=True ump=True remote=False lua=True"); }));
  StepFrames(5);
  EXPECT_EQ(Starts(), "");
  servers.GetHost("tool").Release();
  ASSERT_TRUE(StepUntil([&] { return !Starts().empty(); }));
  // More frames after the first start would reveal a second one.
  StepFrames(5);
  EXPECT_EQ(Starts(), "game0");
}

TEST_F(LaunchTest, ALocalSettingChoosesTheStartFunction) {
  RecordStarts();
  home.Write("local.json", R"({"lua_start_method": "OTHER"})");
  StartGame();
  EXPECT_EQ(Starts(), "other");
}

TEST_F(LaunchTest, ALocalSettingOfTheWrongTypeIsIgnored) {
  RecordStarts();
  // An array stands where a string belongs. The default function must then run, and the log must
  // name the rejected setting.
  home.Write("local.json", R"({"lua_start_method": ["OTHER"], "prodd": "maybe"})");
  StartGame();
  EXPECT_EQ(Starts(), "game0");
  EXPECT_TRUE(log.Contains("\"lua_start_method\" is ignored"));
}

TEST_F(LaunchTest, AnEditorsSceneRunsTheEntryScriptButNoStartFunction) {
  RecordStarts();
  // The scene uses the launch entry's template and overrides one field, to pass for a scene that
  // came from the editor.
  AddContent("scenes/Tool.scene.json",
             R"({"objects": [{"template": "launch/entry", "SceneEntry": {"fromEditor": true}}]})");
  StartGame("Tool");
  EXPECT_EQ(Starts(), "");
  EXPECT_TRUE(log.Contains("startMethod=editor-skip"));

  // Main brings an entry and a camera of its own, yet one of each must be left afterwards.
  SceneManager::LoadScene("Main", LoadSceneMode::Additive);
  EXPECT_EQ(FindObjectsOfType<GameEntry>().size(), 1u);
  EXPECT_EQ(SceneObject::FindAllWithTag("MainCamera").size(), 1u);
}

TEST_F(LaunchTest, TheFirstSceneLoadedAgainGivesTheRunningGameItsCameraPictureAndSound) {
  StartGame();
  RunInGame("Engine.SceneManager.LoadScene('Main')");
  Step();
  EXPECT_EQ(FindObjectsOfType<GameEntry>().size(), 1u);
  EXPECT_TRUE(IsShown("LaunchPicture"));
  // The sound must now come from the newly loaded scene's object.
  EXPECT_EQ(LumoKit::AudioExt::EmitterObject(), Named("Audio"));
  RunInGame(R"(
    assert(Engine.Camera.Main and LumoKit.Bridge.GameCamera == Engine.Camera.Main)
    LumoKit.Bridge.CloseLaunchLoading()
    LumoKit.Bridge.RequestSoftRestart("BugFix"))");
  EXPECT_FALSE(IsShown("LaunchPicture"));
  FinishRestart();
  EXPECT_TRUE(IsShown("Card/Restart"));
}

TEST_F(LaunchTest, AFailedGateShowsTheFailureAndTheEntryScriptNeverRuns) {
  Patch("Bootstrap/main", "ran = true");
  servers.GetHost("tool").Hold();
  Launch();
  Step();
  // Destroying the support service while its request is still held makes the remote gate end in
  // failure.
  Supports::Support::Destroy();
  ASSERT_TRUE(StepUntil([&] { return log.Contains("StartupRemoteGate end ok=False"); }));
  // A late run of the entry script would have thirty frames to set `ran`.
  StepFrames(30);
  EXPECT_EQ(FindObjectOfType<FontText>()->Text(), "Unable to start the game. Please restart the app.");
  EXPECT_TRUE(RunInGame("return ran").IsNil());
  servers.GetHost("tool").Release();
}

TEST_F(LaunchTest, APauseAndTheBeginningOfAnExitSaveTheKeyValueStore) {
  StartGame();
  RunInGame("Preferences.SetString('unsaved', 'so far')");
  Application::SetPaused(true);
  EXPECT_THAT(home.Read("preferences.json"), HasSubstr("so far"));
  // Another value is stored after the pause, so finding it proves that the quit saved once more.
  RunInGame("Preferences.SetString('unsaved', 'at last')");
  Application::AnnounceQuit();
  EXPECT_THAT(home.Read("preferences.json"), HasSubstr("at last"));
}

TEST_F(LaunchTest, AFullDiskStopsNoScriptThatReportsToTheCrashLog) {
  StartGame();
  // Every file operation on crash.log fails while the hook lives.
  const Files::FailureHook full([](FileOperation, std::string_view path) { return path.ends_with("crash.log"); });
  RunInGame("LumoKit.Bridge.CrashReportLog('a line') LumoKit.Bridge.SetCrashReportUserId('7')");
  // Both bridge calls did reach the file and failed there, and the script still ran to its end.
  EXPECT_EQ(full.Failures(), 2);
}

TEST_F(LaunchTest, OnlyExceptionsAndAssertionsAreKeptForTheScripts) {
  StartGame();
  // A plain error is logged but must not be kept as the scripts' last error.
  Log::Error("plain");
  EXPECT_FALSE(RunInGame("return LumoKit.Bridge.SceneEntryHasError").AsBool());
  // The script's Start fails in the frame that follows, not in this call.
  RunInGame("LumoKit.Bridge.AttachMono(Engine.SceneObject(), { Start = function() error('boom') end })");
  Step();
  EXPECT_THAT(RunInGame("return LumoKit.Bridge.SceneEntryLastError").ToString(), HasSubstr("boom\nstack traceback"));
  EXPECT_THAT(home.Read("crash/crash.log"), HasSubstr("boom"));
  // These are the plain error and the one from Start.
  EXPECT_EQ(TakeErrors().size(), 2u);
}

}  // namespace
}  // namespace Match3
