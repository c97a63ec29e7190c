// The fixture of every test that needs a scene: a fresh world on a clock that moves only when the test steps a frame.
// A test fails if it ends with error lines in the log; one that expects some takes them with TakeErrors.
#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include <gmock/gmock.h>

#include "platform/base/clock.h"
#include "platform/base/device.h"
#include "platform/reflect/type_registry.h"
#include "platform/scene/scene_object.h"
#include "platform/scene/world.h"
#include "platform/script/script_environment.h"
#include "tests/support/log_capture.h"
#include "tests/support/temp_dir.h"

namespace Testing {

class SceneTest : public testing::Test {
 protected:
  static constexpr float kFrame = 1.0f / 60;

  // The scene's own types are always there. Resources holds content/, and over it what AddContent writes.
  explicit SceneTest(std::initializer_list<Engine::TypeRegistry::Registration> types = {});
  ~SceneTest() override;
  // Ends the world while the members of a derived fixture are still there. An override must call it.
  void TearDown() override;

  // One frame of that length; frames are not cut to a longest one here.
  void Step(float seconds = kFrame);
  void StepFrames(int count, float seconds = kFrame);
  // Steps until `done`, for work on sockets or threads. False after 200 seconds of real time, which
  // leaves room for a loaded machine and for the emulator. Once a wait has failed, the next ones get 10.
  [[nodiscard]] bool StepUntil(const std::function<bool()>& done, float seconds = 0);

  void AddContent(std::string_view path, std::string_view bytes);
  // Loads a scene from its JSON text, additively.
  void LoadSceneText(std::string_view json);
  // An object with this path of names, active or not. There must be one.
  static Engine::Ref<Engine::SceneObject> Find(std::string_view path);
  template <class T>
  static Engine::Ref<T> Make(std::string name = "Object", Engine::Ref<Engine::Transform> parent = nullptr) {
    return Engine::SceneObject::Create(std::move(name), parent)->AddComponent<T>();
  }

  // An environment of the test's own, made on first use.
  Engine::ScriptEnvironment& Lua();
  // The chunk's first result.
  Engine::Value RunLua(std::string_view chunk);
  // The message of the error that the chunk raises, or "" when it raises none.
  std::string LuaErrorOf(std::string_view chunk);

  // The error lines so far. It empties the log.
  std::vector<std::string> TakeErrors();

  // For a test that leaves the world in a state in which even its end may fail.
  bool ignore_errors_at_end = false;
  LogCapture log;
  Engine::ManualClock clock;
  TempDir home;  // The writable directory.

 private:
  Engine::Device::Override device_;
  TempDir content_;
  std::optional<Engine::World> world_;
  std::unique_ptr<Engine::ScriptEnvironment> lua_;
  int scenes_loaded_ = 0;
};

}  // namespace Testing
