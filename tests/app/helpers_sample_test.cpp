/*
 * Works through the helpers sample in one long test, in which later steps build on earlier ones.
 * It presses the controls, asks the game server, clones an outlined graphic, drags the star, and
 * restarts the scripts twice, once from the console and once from the home screen's card. At the
 * end the reopened sample must still play its video.
 */
#include <gmock/gmock.h>

#include "platform/vendor/audio/sound_output.h"
#include "platform/vendor/console/debug_console.h"
#include "platform/vendor/video/video_display.h"
#include "tests/support/app/app_test.h"

namespace {

using namespace Engine;
using HelpersSampleTest = Testing::AppTest;

TEST_F(HelpersSampleTest, EveryControlWorksInTheLaunchedGame) {
  SoundOutput::Shared().SetDevice(nullptr);
  StartGame();
  Click("Samples/helpers");
  StepFrames(3);
  EXPECT_TRUE(RunInGame("return LumoKit.AudioExt.Valid and LumoKit.VibrationExt.HasVibrator()").AsBool());
  for (const char* control :
       {"StopVideo", "Replay", "Glass", "Wood", "Music", "Volume", "StopMusic", "Vibrate", "Trace"})
    Click(control);
  // Trace was clicked last, so the status still shows what it sent.
  EXPECT_THAT(TextOf("Status"), testing::StartsWith(R"(Sent {"eventName":"sample_tap","volume":0.5)"));
  EXPECT_FALSE(log.Contains("sound bank"));
  Click("Server");
  // The answer comes over some frames, so the test steps until it is there.
  EXPECT_TRUE(StepUntil([] { return TextOf("Status").starts_with("The game server: answered"); }));

  RunInGame(R"(local star = Engine.SceneObject.Find("Star")
               local outline = Engine.Object.Instantiate(star, star.Transform.Parent):GetComponent(Match3.UIOutlineEx)
               outline.OutlineColor = Engine.Color.Red
               outline:_Refresh()
               outline.Name = "Clone")");
  Step();
  // The clone was turned red through its own outline. The star has to keep its brown, which it
  // would lose if both shared one material.
  for (const auto& [name, color] : {std::pair{"Star", "#b3541e"}, {"Clone", "#ff0000"}}) {
    EXPECT_EQ(Get<Graphic>(name).OwnMaterial()->GetColor("_OutlineColor"), Color::TryParseHtml(color));
  }
  RunInGame("Engine.Object.DestroyImmediate(Engine.SceneObject.Find('Clone'):GetComponent(Match3.UIOutlineEx))");
  EXPECT_FALSE(Get<Graphic>("Clone").OwnMaterial()) << "it shows nothing without the outline's mesh";
  DestroyImmediate(Named("Clone"));

  const Vector2 middle = RectOf("Star").Center();
  Drag("Star", {60, 0});
  // The drag was 60 to the right; a difference of up to 1 is accepted.
  EXPECT_NEAR(RectOf("Star").Center().x, middle.x + 60, 1);
  Click("Console");
  StepFrames(2);
  Click("DeveloperSoftRestart/Value");
  EXPECT_FALSE(DebugConsole::IsPanelVisible());
  FinishRestart();
  EXPECT_EQ(DebugConsole::Options().size(), 7);

  // A player that outlives a restart must still be heard by the preloader.
  RunInGame("Match3.VideoPreloader.PreloadSequence('helpers_intro.avi', 'helpers_loop.avi')");
  StepFrames(3);
  // The preload above was asked of the old scripts, and this restart replaces them before the
  // sample is opened again.
  Click("Card/Restart");
  FinishRestart();
  StepFrames(3);
  Click("Samples/helpers");
  StepFrames(5);
  EXPECT_TRUE(Get<VideoDisplay>("Video").Player->IsPlaying());
}

}  // namespace
