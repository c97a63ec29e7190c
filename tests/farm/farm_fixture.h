// A farm to build on. It uses the sample game's templates, and counts the sounds of finished builds.
#pragma once

#include "farm/farm_types.h"
#include "platform/base/format.h"
#include "platform/motion/clips/animator.h"
#include "platform/render/sprite_renderer.h"
#include "platform/vendor/audio/audio_emitter.h"
#include "platform/vendor/audio/sound_output.h"
#include "script_api/audio_ext.h"
#include "script_api/script_api_types.h"
#include "tests/support/scene/near.h"
#include "tests/support/ui/ui_test.h"

namespace Match3::Mainland {

// A test calls LoadFarm first, then moves time on with Run and looks at the result through At and
// the helpers built on it, whose paths are relative to "Farm".
class FarmTest : public Testing::UiTest {
 protected:
  FarmTest() : UiTest({RegisterFarmTypes, ScriptApi::RegisterScriptApiTypes}) {
    // The device keeps a reference to `sounds`, whose initializer has run before this body starts,
    // so counting begins at 0.
    Engine::SoundOutput::Shared().SetDevice(std::make_unique<CountingDevice>(sounds));
    LumoKit::AudioExt::SetEmitter(Make<Engine::AudioEmitter>());
    bool loaded = false;
    LumoKit::AudioExt::LoadBankAsync("ui", [&](Engine::BankResult) { loaded = true; });
    // The bank loads asynchronously, so frames are stepped until the callback has run. It writes
    // to a local variable, which this wait keeps in scope.
    EXPECT_TRUE(StepUntil([&] { return loaded; }));
    // Lua looks up `root` when these functions are called, not when they are defined, so they can
    // be used once LoadFarm has set it.
    RunLua(R"(
      Farm = Match3.Mainland
      function object(path) return root:Find(path).SceneObject end
      function get(path, type) return root:Find(path):GetComponent(type) end
      function step(path, action, arg) return { target = object(path), action = action, arg = arg } end)");
  }

  // The objects, separated by commas, become children of "Farm". Scripts get its `root`, `mainland` and `factory`.
  void LoadFarm(std::string_view objects) {
    // The text is spliced in after the comma that follows "Pools", so it needs at least one object
    // and no comma at its end.
    LoadSceneText(R"({ "objects": [ { "name": "Farm", "Mainland": { "animFactory": "." },
      "PelkAnimFactory": { "root": "Pools", "animTemplates": "samples/farm/templates" },
      "children": [ { "name": "Pools", "active": false }, )" +
                  std::string(objects) + "] } ] }");
    // `root` has to be assigned first because `get` searches from it.
    RunLua(R"(
      root = Engine.SceneObject.Find("Farm").Transform
      mainland, factory = get(".", Farm.Mainland), get(".", Farm.PelkAnimFactory))");
  }

  // Rounding keeps a quotient just below a whole number from losing a frame: 0.3 s makes 6 frames
  // of 0.05 s.
  void Run(float seconds) { StepFrames(Engine::Mathf::RoundToInt(seconds / kTick), kTick); }
  bool Holds(std::string_view condition) { return RunLua("return " + std::string(condition)).AsBool(); }

  static Engine::Ref<Engine::SceneObject> At(std::string_view path) { return Find("Farm/" + std::string(path)); }
  static bool IsOn(std::string_view path) { return At(path)->ActiveSelf(); }
  static Engine::Transform& PlaceOf(std::string_view path) { return At(path)->GetTransform(); }
  template <class T>
  static T& The(std::string_view path) {
    return *At(path)->GetComponent<T>();
  }
  static std::string StateOf(std::string_view path) {
    // The search includes children, so a character whose Animator sits on its "Body" can be named
    // by its own path.
    return At(path)->GetComponentInChildren<Engine::Animator>()->GetCurrentAnimatorStateInfo().Name;
  }

  static constexpr float kTick = 0.05f;
  int sounds = 0;

 private:
  // Decode hands back the file's own bytes as the decoded sound, and a sound never counts as still
  // playing, so no audio hardware is involved.
  struct CountingDevice : Engine::SoundDevice {
    explicit CountingDevice(int& count) : count(count) {}
    std::optional<std::string> Decode(std::string_view file) override { return std::string(file); }
    void Play(int32_t, std::string_view, bool, float) override { ++count; }
    void SetVolume(int32_t, float) override {}
    void Stop(int32_t) override {}
    bool IsPlaying(int32_t) override { return false; }
    void SetPaused(bool) override {}

    int& count;
  };
};

}  // namespace Match3::Mainland
