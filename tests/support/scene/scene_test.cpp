/*
 * Sets up a seeded random sequence, a temporary home directory, mounted content and a world for
 * each test, then checks the log when the test ends. Steps move the manual clock and run one frame
 * each. The script environment is made only when a test asks for it, and TearDown destroys the
 * world before it.
 */
#include "tests/support/scene/scene_test.h"

#include <chrono>
#include <thread>

#include "platform/base/random.h"
#include "platform/base/text.h"
#include "platform/scene/content.h"
#include "platform/scene/scene_manager.h"
#include "platform/scene/scene_types.h"
#include "platform/scene/time.h"
#include "tests/support/paths.h"

namespace Testing {

using namespace Engine;

SceneTest::SceneTest(std::initializer_list<TypeRegistry::Registration> types) {
  Types().Include(RegisterSceneTypes);
  for (const auto registration : types) Types().Include(registration);
  device_->home_directory = home.Path();
  Random::Shared().Seed(1);
  world_.emplace();
  // The limit is raised so that a test can step many seconds in one frame.
  Time::SetMaximumDeltaTime(86400);
  Resources::Library().Mount(std::make_shared<FolderSource>(SourcePath("content")));
  Resources::Library().Mount(std::make_shared<FolderSource>(content_.Path()));
}

SceneTest::~SceneTest() = default;

void SceneTest::TearDown() {
  EXPECT_THAT(log.Errors(), testing::IsEmpty()) << "The test left error lines in the log";
  if (HasFailure()) std::cout << "The log:\n" << Text::Join("\n", log.Lines()) << std::endl;
  // Emptying the log here keeps the test's own lines out of the second check, which is about the
  // world's end alone.
  log.Clear();
  world_.reset();
  lua_.reset();
  if (ignore_errors_at_end) return;
  EXPECT_THAT(log.Errors(), testing::IsEmpty()) << "The world's end wrote error lines";
}

void SceneTest::Step(float seconds) {
  clock.Advance(seconds);
  World::RunFrame();
}

void SceneTest::StepFrames(int count, float seconds) {
  for (int i = 0; i < count; ++i) Step(seconds);
}

// The condition is tested before the first frame, so one that already holds costs no step. With
// the default of 0 seconds, frames run but the test's clock stands still.
bool SceneTest::StepUntil(const std::function<bool()>& done, float seconds) {
  using namespace std::chrono_literals;
  // Being static, this is shared by the tests of one process, so a wait that fails shortens those
  // of later tests too.
  static auto patience = 200s;
  const auto deadline = std::chrono::steady_clock::now() + patience;
  for (int frame = 0; !done(); ++frame) {
    if (std::chrono::steady_clock::now() > deadline) {
      // What broke this wait is likely to break others, and together they would outlast the program's own limit.
      patience = 10s;
      return false;
    }
    Step(seconds);
    // What takes this long is on another thread, and needs the processor more than the frames do.
    if (frame > 20) std::this_thread::sleep_for(500us);
  }
  return true;
}

void SceneTest::AddContent(std::string_view path, std::string_view bytes) { content_.Write(path, bytes); }

void SceneTest::LoadSceneText(std::string_view json) {
  // The counter gives each scene a new name, test1 and then test2, so a second call does not
  // overwrite the first file.
  const std::string name = Format("test{0}", ++scenes_loaded_);
  AddContent(name + std::string(kSceneExtension), json);
  SceneManager::LoadScene(name, LoadSceneMode::Additive);
}

// The first name may belong to an object at any depth. When several share it, the search goes on
// until one of them has the rest of the path below it.
Ref<SceneObject> SceneTest::Find(std::string_view path) {
  const auto [first, rest] = Text::SplitOnce(path, "/");
  for (const Ref<SceneObject> object : SceneManager::AllObjects(true)) {
    if (object->Name() != first) continue;
    if (const auto found = object->GetTransform().Find(rest)) return found->GetObject();
  }
  throw MissingKeyError(Format("There is no object '{0}'", path));
}

ScriptEnvironment& SceneTest::Lua() {
  if (!lua_) lua_ = std::make_unique<ScriptEnvironment>();
  return *lua_;
}

Value SceneTest::RunLua(std::string_view chunk) {
  const std::vector<Value> results = Lua().DoString(chunk, "test");
  // A chunk that returns nothing gives a default Value.
  return results.empty() ? Value() : results.front();
}

std::string SceneTest::LuaErrorOf(std::string_view chunk) {
  try {
    RunLua(chunk);
    return "";
  } catch (const ScriptError& error) {
    return error.Message();
  }
}

std::vector<std::string> SceneTest::TakeErrors() {
  // The lines are copied before the log is emptied, and what is taken here no longer fails the
  // check in TearDown.
  auto errors = log.Errors();
  log.Clear();
  return errors;
}

}  // namespace Testing
