/*
 * Takes the host's side of the scripts apart in a fixed order while the Lua environment still
 * exists. RunNativeCleanup drives the steps, from the callbacks through tweens and bridges to the
 * scene objects, and ends by restoring the global switches. It does not dispose the environment;
 * the restart sequence does that later and calls ReleaseLuaCallbacks and
 * CollectLuaCallbackReferences again around it.
 */
#include "app/soft_restart/native_cleanup.h"

#include "app/bridge.h"
#include "app/soft_restart/restart_hooks.h"
#include "config/store/conf_manager.h"
#include "core/kit/logging/lumo_log.h"
#include "core/kit/settings/scene_entry_values.h"
#include "core/lua/bridges/gesture_bridge.h"
#include "core/lua/bridges/mono_bridge.h"
#include "core/lua/bridges/physic2d_bridge.h"
#include "core/lua/lua_plugin.h"
#include "farm/farmers/pelk_path.h"
#include "farm/map/pelk_area.h"
#include "platform/input/input.h"
#include "platform/motion/tween/tween_engine.h"
#include "platform/render/camera.h"
#include "platform/render/screen.h"
#include "platform/scene/scene_manager.h"
#include "platform/scene/time.h"
#include "platform/ui/events/event_system.h"
#include "platform/vendor/console/debug_console.h"
#include "script_api/uperf.h"
#include "services/support.h"

namespace Match3 {
namespace {

using namespace Engine;
using namespace LumoKit::Bridges;
using LumoKit::LumoLog;

// A panel that cannot be destroyed is only worth a warning, since the rest of the cleanup does not
// depend on it.
void UnloadDebugPanelForRestart() {
  try {
    if (const auto console = DebugConsole::Instance()) console->DestroyPanel();
  } catch (const Error& error) {
    LumoLog::Warning("soft-restart/> unload console panel before native cleanup failed error=" + error.Message());
  }
}

void ForgetAreas() {
  for (const auto path : FindObjectsOfType<Mainland::PelkPath>(true)) path->Area = nullptr;
  for (const auto crop : FindObjectsOfType<Mainland::PelkCrop>(true)) crop->Area = nullptr;
}

// An unset camera is skipped, so with neither set the answer is false.
bool HoldsHostCamera(const SceneObject& object) {
  const SceneEntryValues& host = SceneEntryValues::Get();
  for (const auto& camera : {host.GameCamera, host.SceneCamera}) {
    if (camera && camera->GetTransform().IsChildOf(object.GetTransform())) return true;
  }
  return false;
}

void DestroyLuaOwnedObjects() {
  for (const Ref<SceneObject> object : SceneManager::AllObjects(true)) {
    // The scripts' root objects are known only by these names, so a host object with one of them
    // would be destroyed too.
    const std::string& name = object->Name();
    if (name == "Applet" || name == "UISystem" || name == "Pool") Destroy(object);
  }
  for (const auto bridge : FindObjectsOfType<GestureBridge>()) {
    // Destroying an object takes its children along. Where a host camera hangs below it, only the
    // bridge goes and the object stays.
    HoldsHostCamera(bridge->GetObject()) ? Destroy(bridge) : Destroy(bridge->GetObject());
  }
}

// At their ends, so that nothing that stays is left half-way.
void StopScriptedTweens() {
  TweenEngine::A().KillScripted(true);
  TweenEngine::B().KillScripted(true);
}

// The new scripts do not know what the old ones had switched off for a while.
void ResumeTimeInputAndDrawing() {
  Time::SetTimeScale(1);
  EventSystem::Current().Enabled = true;
  Input::SetMultiTouchEnabled(true);
  Gestures::SetUICompatibility(true);
  Gestures::SetEnableTwist(true);
  Gestures::SetEnable2FingersGesture(true);
  OnDemandRendering::SetRenderFrameInterval(1);
}

// Each kind is searched for and detached in turn, in the order of the template arguments.
template <class... Kinds>
void DetachLuaBridges() {
  const auto detach = [](const auto& bridges) {
    for (const auto& bridge : bridges) bridge->DetachLua();
  };
  (detach(FindObjectsOfType<Kinds>()), ...);
}

}  // namespace

// The order matters. Callbacks are taken back before the tweens are brought to their ends, and the
// bridges are detached before their objects are destroyed. DropLuaRoots still runs Lua code, so
// the environment must be alive up to that point; its result is ignored because the cleanup goes
// on either way.
void RunNativeCleanup(SoftRestartReason reason) {
  UnloadDebugPanelForRestart();
  LumoKit::Bridge::ClearLuaReferences();
  if (const auto support = Supports::Support::Inst()) support->ResetForSoftRestart(reason);
  ReleaseLuaCallbacks();
  StopScriptedTweens();
  ForgetAreas();
  DetachLuaBridges<MonoBridge, GestureBridge, Physic2dBridge>();
  DestroyLuaOwnedObjects();
  RestartHooks::DropLuaRoots();
  // What the scripts have handed over since.
  ReleaseLuaCallbacks();
  CollectLuaCallbackReferences();
  UPerf::ForgetAnimationKeys();
  ResumeTimeInputAndDrawing();
}

// Without an environment the count is 0, but ConfManager is still told to forget what was
// released.
int32_t ReleaseLuaCallbacks() {
  const auto env = LuaModule::LuaPlugin::LuaEnv();
  const int32_t released = env ? env->ForceReleaseDelegateBridgesForSoftRestart() : 0;
  gen::conf::conf_loader::ConfManager::ForgetReleasedCallbacks();
  return released;
}

void CollectLuaCallbackReferences() {
  if (const auto env = LuaModule::LuaPlugin::LuaEnv()) env->GC();
}

}  // namespace Match3
