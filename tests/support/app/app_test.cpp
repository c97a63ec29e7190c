/*
 * Boots the complete game host in the test's process, with local servers in place of remote ones.
 * The constructor prepares servers, settings, content and sound; after that a test may patch
 * modules, launch a scene and run Lua in the game's environment.
 */
#include "tests/support/app/app_test.h"

#include "app/game_entry.h"
#include "app/registration.h"
#include "app/soft_restart/soft_restart_manager.h"
#include "app/startup_hooks.h"
#include "assets/asset_api.h"
#include "core/lua/lua_plugin.h"
#include "platform/packages/bundle_source.h"
#include "platform/scene/application.h"
#include "platform/scene/scene_manager.h"
#include "platform/vendor/audio/sound_output.h"
#include "tests/support/paths.h"

namespace Testing {

using namespace Engine;
using namespace Match3;

AppTest::AppTest() : UiTest({RegisterAllTypes}) {
  Servers::StartAllServices(servers);
  // The override takes its settings from the servers, so they are started first.
  settings_.emplace(servers.Settings());
  Device::Settings().content_directory = BuildPath("bin/content");
  Resources::Library().Mount(BundleSource::BuiltIn(std::string(Assets::AssetApi::K_PACKAGE_NAME)));
  SoundOutput::Shared().SetDevice(nullptr);
}

void AppTest::Patch(const std::string& module_path, std::string_view source) const {
  home.Write("assets/" + module_path + ".lua", source);
}

void AppTest::Launch(std::string_view scene) {
  StartupHooks::Install();
  Application::Start(scene);
}

void AppTest::StartGame(std::string_view scene) {
  Launch(scene);
  const Ref<GameEntry> entry = FindObjectOfType<GameEntry>();
  // A logged error also ends the wait, so returning does not prove that the scripts have started.
  ASSERT_TRUE(StepUntil([&] { return entry->IsLuaBusinessStarted() || !log.Errors().empty(); }));
  Step();
}

void AppTest::FinishRestart() {
  // Idle counts as ended, so the restart must be requested before this call.
  ASSERT_TRUE(StepUntil([] {
    const SoftRestartPhase phase = SoftRestartManager::Phase();
    return phase == SoftRestartPhase::Idle || phase == SoftRestartPhase::Failed;
  }));
}

Value AppTest::RunInGame(std::string_view chunk) {
  const std::vector<Value> results =
      Deref(LuaModule::LuaPlugin::LuaEnv(), "the game's environment").DoString(chunk, "test");
  return results.empty() ? Value() : results.front();
}

}  // namespace Testing
