/*
 * Checks what the audio engine does while samples are still being decoded in the background.
 * SlowDevice holds up its decoding at a latch, so a test can post, stop, pause or unload first and
 * open the gate when it wants the samples to be ready. Posting and stepping happen on the test's
 * thread, and StepUntil runs frames until the background results have arrived. Some tests leave
 * the device alone and occupy the background threads with waiting jobs instead.
 */
#include <latch>
#include <set>
#include <thread>

#include "platform/base/files.h"
#include "platform/scene/application.h"
#include "platform/vendor/audio/audio_engine.h"
#include "platform/vendor/module.h"
#include "platform/vendor/video/video_player.h"
#include "tests/support/paths.h"
#include "tests/support/scene/scene_test.h"

namespace Engine {

// The thread sanitizer cannot see how FFmpeg's own threads wait for each other.
extern "C" const char* __tsan_default_suppressions() { return "race:libav"; }

namespace {

using testing::ElementsAre;
using testing::IsEmpty;

// Decodes nothing until the gate is open. What it plays goes on until it is stopped.
struct SlowDevice final : SoundDevice {
  // Until then the samples are in use.
  ~SlowDevice() override { Heard(); }
  std::optional<std::string> Decode(std::string_view file) override {
    // Blocks whichever thread decodes. The tests step frames while the gate is shut, so a Decode
    // called from the frame loop would hang them.
    gate->wait();
    // The text of a file serves as its samples: pop.wav contains pop, and Heard can therefore name
    // what plays.
    return std::string(file);
  }
  // Just the view is kept, so the engine must hold the samples until it calls Stop.
  void Play(int32_t channel, std::string_view samples, bool, float) override { sounds[channel] = samples; }
  void SetVolume(int32_t, float) override {}
  void Stop(int32_t channel) override { sounds.erase(channel); }
  bool IsPlaying(int32_t channel) override { return sounds.contains(channel); }
  // Like the mixer, it pauses the channels that play at the time.
  void SetPaused(bool now) override {
    // Cleared on a resume too, which leaves the set empty. A channel that starts after this call
    // is missing from the set until the next SetPaused(true).
    paused.clear();
    for (const auto& [channel, samples] : sounds) {
      if (now) paused.insert(channel);
    }
  }

  std::vector<std::string> Heard() const {
    std::vector<std::string> heard;
    for (const auto& [channel, samples] : sounds) heard.emplace_back(samples);
    return heard;
  }

  // One count_down opens it for good, as a latch cannot be shut again.
  const std::shared_ptr<std::latch> gate = std::make_shared<std::latch>(1);
  std::map<int32_t, std::string_view> sounds;
  std::set<int32_t> paused;
};

class Decoding : public Testing::SceneTest {
 protected:
  Decoding() {
    auto made = std::make_unique<SlowDevice>();
    // Taken before the move, which leaves made empty; from then on SoundOutput owns the device.
    device = made.get();
    SoundOutput::Shared().SetDevice(std::move(made));
    for (const std::string sound : {"pop", "hum", "tune"}) AddContent("audio/Farm/" + sound + ".wav", sound);
    AddContent("audio/Farm/bank.json", R"({ "Events": {
      "Pop": { "Play": "pop.wav" }, "Hum": { "Play": "hum.wav", "Loop": true }, "Tune": { "Play": "tune.wav" },
      "Hush": { "Stop": "Tune" } } })");
  }

  AudioEngine& audio = AudioEngine::Shared();
  SlowDevice* device;
};

// Of the five sounds posted two are heard. The pair of Pops comes out as one, Hush stops Tune, and
// the loop on cow goes with its object, which leaves the Hum on hen.
TEST_F(Decoding, APostedSoundStartsWhenItIsReadyUnlessItWasStoppedMeanwhile) {
  const auto cow = SceneObject::Create("cow"), hen = SceneObject::Create("hen");
  audio.LoadBank("Farm");
  for (const char* event : {"Pop", "Pop", "Hum", "Tune"}) audio.PostEvent(event, cow);
  audio.PostEvent("Hum", hen);
  audio.PostEvent("Hush", cow);
  DestroyImmediate(cow);
  StepFrames(3);
  EXPECT_THAT(device->Heard(), IsEmpty());

  device->gate->count_down();
  EXPECT_TRUE(StepUntil([&] { return device->sounds.size() >= 2; }));
  // Gives a third sound, should one wrongly be on its way, the time to show up.
  StepFrames(3);
  EXPECT_THAT(device->Heard(), testing::UnorderedElementsAre("pop", "hum"));
}

TEST_F(Decoding, APostedSoundWaitsForNoPictures) {
  std::latch one(1), rest(1);
  std::vector<std::shared_ptr<BackgroundWork<int>>> pictures;
  // One job waits for the first latch and five for the second, so opening the first frees a single
  // job. With five background threads or fewer, a sound queued behind the pictures would never get
  // its turn.
  for (std::latch* picture : {&one, &rest, &rest, &rest, &rest, &rest}) {
    pictures.push_back(Background::Start([picture] { return picture->wait(), 0; }));
  }
  device->gate->count_down();
  audio.LoadBank("Farm");
  audio.PostEvent("Pop", nullptr);
  one.count_down();
  EXPECT_TRUE(StepUntil([&] { return !device->sounds.empty(); }));
  rest.count_down();
  // The jobs hold pointers to latches that are locals of this test, so the world is ended here,
  // while the latches still exist.
  TearDown();
}

TEST_F(Decoding, ASoundThatIsReadyDuringAPauseWaitsForItsEnd) {
  audio.LoadBank("Farm");
  audio.PostEvent("Pop", nullptr);
  Application::SetPaused(true);
  Step();
  device->gate->count_down();
  EXPECT_TRUE(StepUntil([&] { return !device->sounds.empty(); }));
  // Nothing played when the pause began, so the device can know channel 0 as paused only if it was
  // told to pause again after Play.
  EXPECT_THAT(device->paused, ElementsAre(0));
}

TEST_F(Decoding, FramesGoOnUntilABankIsDecodedAndThenItsSoundsStartAtOnce) {
  std::vector<BankResult> results;
  audio.LoadBankAsync("Farm", [&](BankResult result) { results.push_back(result); });
  StepFrames(3);
  EXPECT_THAT(results, IsEmpty());
  device->gate->count_down();
  EXPECT_TRUE(StepUntil([&] { return !results.empty(); }));
  EXPECT_THAT(results, ElementsAre(BankResult::Success));
  // No frame runs between the post and the check: with the samples decoded, the post itself has to
  // start the sound.
  audio.PostEvent("Pop", nullptr);
  EXPECT_THAT(device->Heard(), ElementsAre("pop"));
}

TEST_F(Decoding, AVideoGoesOnMeanwhileAndItsSoundJoinsInWhereThePictureIs) {
  // "loop" has no sound track.
  for (const std::string name : {"intro", "loop"})
    home.Write(name, Files::Read(Testing::SourcePath("content/samples/helpers/" + name + ".bytes")));
  const auto player = Make<VideoPlayer>();
  const auto open = [&](const char* video) {
    player->OpenMedia(video);
    ASSERT_TRUE(StepUntil([&] { return player->Texture() != nullptr; }));
  };
  open("intro");
  player->Play();
  open("loop");
  player->Play();
  StepFrames(30);
  // The track of intro must not turn up after loop has taken its place.
  EXPECT_TRUE(device->sounds.empty());
  // Muted while it opens, so that the sound track is not fetched before the jobs below have taken
  // the background threads.
  player->AudioMuted = true;
  open("intro");

  std::latch busy(4), free(1);
  std::vector<std::shared_ptr<BackgroundWork<int>>> others;
  for (int i = 0; i < 4; ++i) others.push_back(Background::Start([&] { return busy.count_down(), free.wait(), 0; }));
  // Returns once the four jobs run side by side; they then hold their threads until free is
  // counted down.
  busy.wait();
  player->AudioMuted = false;
  player->Play();
  Step();  // It starts the clock.
  StepFrames(30);
  // Thirty frames of a sixtieth of a second make 0.5 s, so the picture did not wait for the sound.
  EXPECT_NEAR(player->Position(), 0.5, 0.001);
  EXPECT_TRUE(device->sounds.empty());
  free.count_down();
  ASSERT_TRUE(StepUntil([&] { return !device->sounds.empty(); }));
  // The track lasts a second, and the device is given what is left of it.
  constexpr double kSecond = SoundDevice::kSampleRate * SoundDevice::kBytesPerFrame;
  EXPECT_NEAR(device->Heard().front().size() / kSecond, 0.5, 0.01);
}

TEST_F(Decoding, AStopEndsThatOfAVideosSoundTrack) {
  const auto decode =
      reinterpret_cast<decltype(&LumoDecodeVideoSound)>(FindInModule("lumo-video", "LumoDecodeVideoSound"));
  std::stop_source stop;
  // The order matters, since a stop cannot be taken back. The first pass runs with a fresh token
  // and gets samples; the request at its end makes the second pass start with a stopped token, and
  // its samples stay empty.
  for (const bool stopped : {false, true}) {
    std::string samples;
    decode(Testing::SourcePath("content/samples/helpers/intro.bytes"), stop.get_token(), samples);
    EXPECT_EQ(samples.empty(), stopped);
    stop.request_stop();
  }
}

TEST_F(Decoding, TheEndOfTheWorldStopsWhatPlaysBeforeItsSamplesGoThoughOtherSoundsStillWait) {
  AddContent("audio/Level/bank.json", R"({ "Events": { "Start": { "Play": "start.wav" } } })");
  AddContent("audio/Level/start.wav", "start");
  device->gate->count_down();
  audio.LoadBank("Farm");
  audio.PostEvent("Hum", nullptr);
  ASSERT_TRUE(StepUntil([&] { return !device->sounds.empty(); }));

  std::latch busy(4), free(1);
  std::vector<std::shared_ptr<BackgroundWork<int>>> others;
  for (int i = 0; i < 4; ++i) others.push_back(Background::Start([&] { return busy.count_down(), free.wait(), 0; }));
  busy.wait();
  audio.LoadBank("Level", true);
  // TearDown meets a start.wav that still waits behind the four jobs, and this thread lets them go
  // 20 ms later. Being declared last, it is joined before the latches it uses are destroyed.
  const std::jthread later([&] {
    std::this_thread::sleep_for(std::chrono::milliseconds(20));
    free.count_down();
  });
  TearDown();
}

TEST_F(Decoding, AnUnloadAndTheEndOfTheWorldNeedNotWaitForIt) {
  int answers = 0;
  audio.LoadBankAsync("Farm", [&](BankResult) { ++answers; });
  Step();
  audio.PostEvent("Hum", nullptr);
  audio.UnloadBank("Farm");
  StepFrames(2);
  // The gate is still shut, so the answer comes from the unload and not from finished decoding,
  // and it comes once.
  EXPECT_EQ(answers, 1);

  audio.LoadBank("Farm", true);
  // Holds its own share of the gate, because the device may be destroyed by TearDown before the 20
  // ms are over.
  const std::jthread later([gate = device->gate] {
    std::this_thread::sleep_for(std::chrono::milliseconds(20));
    gate->count_down();
  });
  TearDown();
}

}  // namespace
}  // namespace Engine
