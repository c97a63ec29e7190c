/*
 * Plays short sample videos on a display through the script's video preloader and checks the
 * picture, the callbacks and the players' lifetimes. The fixture copies the samples into the home
 * directory, creates the display and defines a Lua helper that notes when a video starts and how
 * it ends. Opening a file takes an unknown number of frames, so the tests poll for a texture
 * before they look at pixels.
 */
#include "platform/base/files.h"
#include "platform/scene/scene_manager.h"
#include "platform/vendor/video/video_display.h"
#include "tests/script_api/script_api_fixture.h"
#include "tests/support/display/pixels.h"
#include "tests/support/paths.h"

namespace {

using namespace Engine;
using namespace Testing;
using testing::ElementsAre;

// Both videos last a second. The intro's sky goes from night to day, and the loop's stays at day.
constexpr Color kNight = Color32{40, 50, 110, 255}.ToColor();
constexpr Color kDay = Color32{150, 205, 245, 255}.ToColor();
constexpr Color kGrass = Color32{90, 170, 80, 255}.ToColor();

struct Videos : ScriptApiTest {
  Videos() {
    for (const std::string name : {"intro", "loop"}) {
      home.Write(name + ".avi", Files::Read(SourcePath("content/samples/helpers/" + name + ".bytes")));
    }
    LoadCanvas(R"({ "name": "Video", "VideoDisplay": {} })");
    // These globals outlive this chunk. A run of play notes tag:started, then tag:true or
    // tag:false at its end.
    Run(R"(Videos, display = Match3.VideoPreloader, find("Video", Engine.VideoDisplay)
           function play(file, tag)
             Videos.PlayOnWithCallback(display, file, function() note(tag, "started") end, function(ok) note(tag, ok) end)
           end)");
  }

  // Another thread opens the files.
  bool StepUntilShown() {
    // A step comes before the poll because the display may still hold the texture of an earlier
    // video, as in the second round of the sequence test, and the condition would be met at once.
    Step();
    return StepUntil([] { return Get<VideoDisplay>("Video").Texture() != nullptr; });
  }

  static Color32 Sky() { return Screenshot().At(RectOf("Video").Min() + Vector2{5, 95}); }
  static Ref<VideoPlayer> Player() { return Get<VideoDisplay>("Video").Player; }
};

TEST_F(Videos, PreloadedVideoShowsAtOnceAndReportsOnce) {
  Run("Videos.Preload('intro.avi')");
  StepFrames(2);
  EXPECT_TRUE(StepUntil([] { return FindObjectsOfType<VideoPlayer>().front()->Texture() != nullptr; }));
  // Preloading opens the video without touching the display, which stays black.
  EXPECT_THAT(Sky(), IsColor(Color::Black()));
  // No step lies between these calls and the notes, so a preloaded video starts within the call
  // itself. The second call takes over the playback, and the end is later reported to b alone.
  Run("play('intro.avi', 'a') play('intro.avi', 'b')");
  EXPECT_EQ(Notes(), "a:started b:started");
  Step();
  EXPECT_THAT(Sky(), IsColor(kNight));
  EXPECT_THAT(Screenshot().At(RectOf("Video").Min() + Vector2{5, 5}), IsColor(kGrass));
  // With the step above these make 56 frames, still short of the video's one second, so no end may
  // be noted yet.
  StepFrames(55);
  EXPECT_EQ(Notes(), "");
  Step(0.3f);
  EXPECT_THAT(Sky(), IsColor(kDay));
  StepFrames(10);
  EXPECT_EQ(Notes(), "b:true");

  Run("Videos.Stop()");
  Step();
  EXPECT_THAT(Sky(), IsColor(Color::Black()));
  Run("play('intro.avi', 'c')");
  Step();
  EXPECT_THAT(Sky(), IsColor(kNight));
}

TEST_F(Videos, BrokenFileReportsFailureOnceAndCanBeReplaced) {
  home.Write("broken.avi", "RIFF but nothing more");
  // The cases are a file with unusable content, an absent file, and a path that climbs out of the
  // directory. Their outcome is the same: one false, no start, one error.
  for (const std::string file : {"broken.avi", "missing.avi", "../intro.avi"}) {
    Call("play", file, "a");
    EXPECT_TRUE(StepUntil([this] { return !log.Errors().empty(); }));
    EXPECT_EQ(Notes(), "a:false") << file;
    EXPECT_TRUE(log.Contains("There is no playable video") && log.Contains(file));
    EXPECT_THAT(TakeErrors(), ElementsAre("[VideoPreloader] video preload error: LoadFailed"));
  }
  // The same name now holds a playable video, so the earlier failure must not have been
  // remembered.
  home.Write("broken.avi", home.Read("loop.avi"));
  Run("play('broken.avi', 'a')");
  EXPECT_TRUE(StepUntilShown());
  EXPECT_THAT(Sky(), IsColor(kDay));
}

TEST_F(Videos, SequenceGoesFromIntroToLoopEveryTime) {
  for (int round = 0; round < 2; ++round) {
    Run("Videos.PlaySequenceOn(display, 'intro.avi', 'loop.avi')");
    EXPECT_TRUE(StepUntilShown());
    EXPECT_THAT(Sky(), IsColor(kNight));
    // Runs at each poll and also checks for a texture, so a single frame without a picture between
    // intro and loop fails the test.
    const auto loops = [] {
      EXPECT_TRUE(Get<VideoDisplay>("Video").Texture()) << "a gap";
      return Player()->Loop && Player()->IsPlaying();
    };
    EXPECT_TRUE(StepUntil(loops, 0.1f));
    // Fifteen steps of 0.1 make 1.5 seconds, which takes the one-second loop past its end at least
    // once.
    for (int frame = 0; frame < 15; ++frame) {
      Step(0.1f);
      EXPECT_TRUE(loops());
    }
    EXPECT_THAT(Sky(), IsColor(kDay));
  }
  Run("Videos.PrepareForOverwrite('loop.avi')");
  EXPECT_FALSE(Player());
}

TEST_F(Videos, ALoopEndsWithItsDisplay) {
  Run("Videos.PlayLoopOn(display, 'loop.avi')");
  EXPECT_TRUE(StepUntilShown());
  // Kept before the display is destroyed, because Player() finds the player through the display.
  const Ref<VideoPlayer> player = Player();
  EXPECT_TRUE(player->IsPlaying());
  DestroyImmediate(Named("Video"));
  Step();
  EXPECT_FALSE(player->IsPlaying());
}

TEST_F(Videos, CallbackMayReleaseThePreloader) {
  // Release runs as the start callback, while the preloader is still in the middle of starting the
  // video. The end callback must then stay silent.
  Run("Videos.PlayOnWithCallback(display, 'intro.avi', Videos.Release, note)");
  EXPECT_TRUE(StepUntil([] { return !SceneObject::Find("VideoPreloader"); }));
  Run("Videos.Stop() Videos.StopSequence() Videos.Release()");
  EXPECT_EQ(Notes(), "");
}

}  // namespace
