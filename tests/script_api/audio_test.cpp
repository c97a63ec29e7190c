/*
 * Tests audio as scripts use it through LumoKit.AudioExt: which sounds an event starts, how loud
 * they are, what ends them and how banks come and go. The Audio fixture installs a FakeDevice and
 * provides the bank Farm; a test loads the bank, posts events from Lua and compares Heard with
 * what should play. The last test swaps in the real mixer and reads the recording it makes.
 */
#include <cstdlib>

#include "platform/base/files.h"
#include "platform/scene/application.h"
#include "platform/scene/time.h"
#include "platform/vendor/audio/audio_emitter.h"
#include "platform/vendor/module.h"
#include "script_api/audio_ext.h"
#include "tests/script_api/script_api_fixture.h"
#include "tests/support/allocation_counter.h"
#include "tests/support/paths.h"

namespace {

using namespace Engine;
using namespace Testing;
using testing::ElementsAre;
using testing::IsEmpty;

// A file is its own samples, and a sound plays until it is stopped.
struct FakeDevice : SoundDevice {
  struct Sound {
    std::string samples;
    float volume;
  };

  std::optional<std::string> Decode(std::string_view file) override {
    ++decoded;
    return file == "damaged" ? std::nullopt : std::optional(std::string(file));
  }
  void Play(int32_t channel, std::string_view samples, bool, float volume) override {
    sounds[channel] = {std::string(samples), volume};
  }
  // Throws for a channel that is not playing, so a volume sent to a stopped sound does not go
  // unnoticed.
  void SetVolume(int32_t channel, float volume) override { sounds.at(channel).volume = volume; }
  void Stop(int32_t channel) override { sounds.erase(channel); }
  bool IsPlaying(int32_t channel) override { return sounds.contains(channel); }
  void SetPaused(bool now) override { paused = now; }

  std::map<int32_t, Sound> sounds;
  // Counts failed attempts too. Atomic, because decoding may run on another thread.
  std::atomic<int> decoded = 0;
  bool paused = false;
};

struct Audio : ScriptApiTest {
  Audio() {
    // SoundOutput owns the device from here on. The pointer in the fixture is for looking inside
    // and must not be used once another device has been set.
    SoundOutput::Shared().SetDevice(std::unique_ptr<SoundDevice>(device));
    for (const std::string sound : {"grass", "mud", "splash", "hum", "damaged"})
      AddContent("audio/Farm/" + sound + ".wav", sound);
    // With these defaults Step plays grass alone, and Hum starts at 0.5, since Level stands at 50
    // of 100.
    AddContent("audio/Farm/bank.json", R"({
      "States": { "Weather": "Sun" }, "Switches": { "Ground": "Grass" }, "Parameters": { "Level": { "Max": 100, "Default": 50 } },
      "Events": {
        "Step": [{ "When": { "Ground": "Grass" }, "Play": "grass.wav" }, { "When": { "Ground": "Mud" }, "Play": ["mud.wav"] },
                 { "When": { "Weather": "Rain" }, "Play": "splash.wav", "Volume": 0.5 }],
        "Hum": { "Play": "hum.wav", "Loop": true, "VolumeParameter": "Level" },
        "Hush": { "Stop": "Hum" }, "Bad": { "Play": "damaged.wav" } } })");
    Run("Audio, cow, hen = LumoKit.AudioExt, Engine.SceneObject('cow'), Engine.SceneObject('hen')");
  }

  // Decoded, so that its sounds start as soon as they are posted.
  void LoadFarmBank() {
    Run("ready = false Audio.LoadBankAsync('Farm', function() ready = true end)");
    EXPECT_TRUE(StepUntil([] { return Run("return ready").AsBool(); }));
    // One damaged sound does not keep the bank from loading; it leaves an error line, which is
    // taken here.
    EXPECT_THAT(TakeErrors(), ElementsAre(testing::HasSubstr("audio/Farm/damaged.wav")));
  }

  std::vector<std::string> Heard() const {
    std::vector<std::string> heard;
    // The map is sorted by channel, so the list follows channel numbers and not the time of
    // posting.
    for (const auto& [channel, sound] : device->sounds) heard.push_back(Format("{0} {1}", sound.samples, sound.volume));
    return heard;
  }

  FakeDevice* const device = new FakeDevice;
};

TEST_F(Audio, SwitchesAndStatesChooseTheSound) {
  LoadFarmBank();
  Run(R"(
    local intern = Match3.OptimizeLuaGC.CacheString
    Audio.SetSwitch("Ground", "Mud", cow) Audio.PostEvent("Step", cow)
    Audio.SetState_NoGC(intern("Weather"), intern("Rain")) Audio.PostEvent_NoGC(intern("Step"), hen)
    Audio.PostEvent_NoGC(999, hen) Audio.PostEvent("Bad", hen) Audio.PostEvent("Bad", hen))");
  // The switch was set for cow alone, so hen still steps on grass. The state has no object and
  // applies to hen too, which adds the splash. The unknown event 999 and the damaged sound add
  // nothing.
  EXPECT_THAT(Heard(), ElementsAre("mud 1", "grass 1", "splash 0.5"));
}

TEST_F(Audio, LoopsFollowTheirParameterAndEndWithTheirObject) {
  LoadFarmBank();
  // Level becomes 25 of 100 for hen alone, so her loop drops to 0.25 while that of cow stays at
  // the default.
  Run("Audio.PostEvent('Hum', cow) Audio.PostEvent('Hum', hen) Audio.SetRTPCValue('Level', 25, hen)");
  EXPECT_THAT(Heard(), ElementsAre("hum 0.5", "hum 0.25"));
  Run("Audio.PostEvent('Hush', cow)");
  EXPECT_THAT(Heard(), ElementsAre("hum 0.25"));
  Run("Engine.Object.DestroyImmediate(hen)");
  // A frame during a pause still has to end the loop of an object that is gone.
  Application::SetPaused(true);
  Step();
  EXPECT_THAT(Heard(), IsEmpty());
  EXPECT_TRUE(device->paused);
}

TEST_F(Audio, AReloadAndAResetStopEverySoundAndKeepTheBanks) {
  LoadFarmBank();
  // Nothing loads Farm again between the passes, so the second one hears Hum only if
  // ReloadAllBanks has kept the bank.
  for (const char* stop : {"Audio.ReloadAllBanks()", "Audio.LoadInitBank(true)"}) {
    Run("Audio.PostEvent('Hum', cow)");
    EXPECT_TRUE(StepUntil([this] { return !Heard().empty(); })) << "A reloaded bank decodes again";
    EXPECT_THAT(Heard(), ElementsAre("hum 0.5"));
    Run(stop);
    EXPECT_THAT(Heard(), IsEmpty()) << stop;
  }
}

TEST_F(Audio, DefaultEmitterIsUsedOnlyWhileItExists) {
  LoadFarmBank();
  Run("Audio.PostEvent('Step')");
  EXPECT_THAT(Heard(), IsEmpty());
  const auto emitter = Make<AudioEmitter>();
  LumoKit::AudioExt::SetEmitter(emitter);
  Run("Audio.PostEvent('Step')");
  EXPECT_THAT(Heard(), ElementsAre("grass 1"));
  // This also ends grass, which the device would otherwise play on, so the last post without an
  // object is as silent as the first.
  DestroyImmediate(emitter);
  Run("Audio.PostEvent('Step')");
  EXPECT_THAT(Heard(), IsEmpty());
}

TEST_F(Audio, BanksAreCountedAndSavedSamplesAreUsedAgain) {
  // Replaces the damaged file, so that the five sounds of the bank can all be decoded and saved.
  AddContent("audio/Farm/damaged.wav", "mended");
  // Two loads and one unload leave the bank in use, so DoUnloadBanks spares it and Hum still
  // starts. The second unload further down brings the count to zero and silences it.
  Run(R"(Audio.LoadBank("Farm", true, true) Audio.LoadBank("Farm") Audio.PostEvent("Hum", cow)
         Audio.UnloadBank("Farm") Audio.DoUnloadBanks())");
  const auto saved = [this] { return Files::List(home.Path("decoded_sounds")).size(); };
  EXPECT_TRUE(StepUntil([&] { return Heard().size() == 1 && saved() == 5; }));
  Run("Audio.UnloadBank('Farm') Audio.DoUnloadBanks()");
  EXPECT_THAT(Heard(), IsEmpty());

  AddContent("audio/Typo/bank.json", R"({ "Events": { "Moo": { "Paly": "moo.wav" } } })");
  Run(R"(
    results = {}
    for i, name in ipairs({ "Absent", "../ui", "Typo", "Farm" }) do
      Audio.LoadBankAsync(name, function(result) results[i] = result end)
    end
    assert(#results == 0))");
  EXPECT_TRUE(StepUntil([] { return Run("return #results == 4").AsBool(); }));
  // The results are in the order of the names: the missing bank and the path that leaves the
  // folder give 1, the misspelt member gives 2, and Farm loads with 0.
  EXPECT_EQ(Run("return table.concat(results, ' ')"), "1 1 2 0");
  EXPECT_TRUE(log.Contains("audio/Typo/bank.json: Moo: unknown member Paly"));
  // Still the five from the first load: when Farm came back, its samples were taken from the saved
  // files.
  EXPECT_EQ(device->decoded, 5);
}

TEST_F(Audio, VideoPlaysItsSoundTrackInStepWithItsPictureUnlessMuted) {
  home.Write("intro.avi", Files::Read(SourcePath("content/samples/helpers/intro.bytes")));
  Run("player = cow:AddComponent(Engine.VideoPlayer) player:OpenMedia('intro.avi') player:Play()");
  const auto position = [] { return Run("return player.Position").AsNumber(); };
  // The track lasts a second, and the device is given what is left of it.
  const auto sound_began_at = [this] {
    // Reads the first channel, so a sound must be playing. With half a second of samples left the
    // result is 1 - 0.5 = 0.5.
    const auto left = static_cast<double>(device->sounds.begin()->second.samples.size());
    return 1 - left / (SoundDevice::kSampleRate * SoundDevice::kBytesPerFrame);
  };
  Step();
  Step(0.25f);  // Opening took that long.
  ASSERT_TRUE(StepUntil([&] { return !device->sounds.empty(); }));
  // The quarter of a second spent on opening is not counted; picture and sound both begin at 0.
  EXPECT_EQ(position(), 0);
  Step(0.125f);
  EXPECT_NEAR(position(), 0.125, 1e-6);
  EXPECT_NEAR(sound_began_at(), 0, 0.01);
  Time::SetMaximumDeltaTime(0.25f);
  // A frame of five seconds, far above the maximum just set. The sound is expected to have been
  // started anew at the picture's position, and on one channel, instead of running on from 0.
  Step(5);
  ASSERT_EQ(device->sounds.size(), 1);
  EXPECT_NEAR(sound_began_at(), position(), 0.01);
  Run("player.AudioMuted = true");
  Step();
  EXPECT_THAT(Heard(), IsEmpty());
}

TEST_F(Audio, RealMixerWritesTheSampleBanksSound) {
  const std::string recording = home.Path("mixed.raw");
  // SDL's disk driver writes the mixed sound to a file instead of playing it. Both variables have
  // to be set before the device is opened.
  setenv("SDL_AUDIODRIVER", "disk", 1);
  setenv("SDL_DISKAUDIOFILE", recording.c_str(), 1);
  std::string error;
  const auto open = reinterpret_cast<decltype(&LumoOpenSoundDevice)>(FindInModule("lumo-sound", "LumoOpenSoundDevice"));
  SoundOutput::Shared().SetDevice(std::unique_ptr<SoundDevice>(open(error)));
  ASSERT_EQ(error, "");
  Run("Audio.LoadInitBank() Audio.LoadBank('Sample') Audio.PostEvent('Play_Music', cow)");
  // Silence leaves zeros in the recording, so the first other byte proves that the mixer has
  // written a sound.
  EXPECT_TRUE(StepUntil([&] { return Files::Read(recording).find_first_not_of('\0') != Bytes::npos; }));

  // The name is interned once, outside the returned function, so the calls below pass a ready
  // number and create no string.
  const auto post = Run(R"(local music = Match3.OptimizeLuaGC.CacheString("Play_Music")
                           return function() Audio.PostEvent_NoGC(music, cow) end)")
                        .AsFunction();
  // This call gets whatever is allocated once out of the way; counting starts after it, and the
  // repeated post must allocate nothing.
  CallFunction(*post);
  const AllocationCounter allocations;
  CallFunction(*post);
  EXPECT_EQ(allocations.Count(), 0);
}

}  // namespace
