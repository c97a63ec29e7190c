// The launch. It starts the services, the assets and the Lua environment side by side, and runs the scripts once five
// gates are open; from then on it ticks the soft restart, the environment and the hot update. It lasts for the process.
#pragma once

#include <memory>
#include <optional>
#include <string>

#include "assets/asset_preload.h"
#include "core/lua/soft_restart_loading_view.h"
#include "platform/scene/scene_object.h"
#include "services/soft_restart_reason.h"

namespace Engine {
class AudioEmitter;
class SpriteRenderer;
}  // namespace Engine

namespace LuaModule {
class LuaPlugin;
}

namespace LumoKit {
class Operation;
}

namespace Match3 {

class GameEntry final : public Engine::Component {
 public:
  static bool Exists();
  // Null until the environment is ready, and again during a soft restart.
  static std::shared_ptr<LuaModule::LuaPlugin> Lua();
  // The default sound emitter, and the object that carries it.
  static Engine::Ref<Engine::AudioEmitter> AudioGameObject();
  static Engine::Ref<Engine::SceneObject> AudioSceneObject();
  // Real seconds from the application's start to this component's creation.
  static float LaunchTime();

  // The launch picture is the first sprite renderer at or below the game camera. Showing it says whether there is one.
  static bool HasLaunchLoading();
  static bool ShowLaunchLoading();
  static void HideLaunchLoading();

  // Fits the game camera to the screen, and finds the launch picture and the emitter in the scene that it came with.
  static void TakeSceneParts();

  static bool ShouldInitDebugHelper(bool is_editor, bool game_cheat) { return is_editor && game_cheat; }

  bool IsLuaBusinessStarted() const { return lua_business_started_; }
  // Runs the entry script and the start function. Without a reason it is a cold start.
  void StartLuaBusiness(std::optional<SoftRestartReason> reason = std::nullopt);
  void ResetLuaBusinessForSoftRestart();
  void SetLuaEnvironmentForSoftRestart(std::shared_ptr<LuaModule::LuaPlugin> plugin);

 private:
  static Engine::Ref<GameEntry> Instance();

  void OnCreate() override;
  void Start() override;
  void Update() override;
  void OnDestroy() override;
  void OnApplicationPause(bool paused) override;

  bool StartSupport();
  void StartTools();
  void OpenGates();
  void OnAssetApplyCompleted();
  void OnUMPCheckCompleted();
  void OnStartupRemoteGateCompleted(LumoKit::Operation& gate);
  void OnLuaEnvironmentReady(std::shared_ptr<LuaModule::LuaPlugin> plugin);
  void OnAssetInitialized(bool success);
  void TryStartGame();
  void ShowStartupFailure();

  std::shared_ptr<LuaModule::LuaPlugin> lua_;
  Engine::Ref<Engine::AudioEmitter> audio_;
  Engine::Ref<Engine::SpriteRenderer> launch_loading_;
  float launch_time_ = 0;

  // The fifth gate is `lua_`.
  bool asset_api_ready_ = false;
  bool asset_apply_done_ = false;
  bool consent_done_ = false;
  bool remote_gate_passed_ = false;

  bool tweens_initialized_ = false;
  bool lua_business_started_ = false;
  bool startup_failed_ = false;
  SoftRestartLoadingView failure_view_{&HasLaunchLoading};
  std::shared_ptr<LumoKit::Operation> remote_gate_;
  std::string last_wait_state_;
  Assets::AssetPreload preload_;
};

}  // namespace Match3
