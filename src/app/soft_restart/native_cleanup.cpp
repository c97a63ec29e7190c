#include "app/soft_restart/native_cleanup.h"

#include "app/bridge.h"
#include "app/soft_restart/restart_hooks.h"
#include "config/store/conf_manager.h"
#include "core/kit/logging/lumo_log.h"
#include "core/lua/bridges/gesture_bridge.h"
#include "core/lua/bridges/mono_bridge.h"
#include "core/lua/bridges/physic2d_bridge.h"
#include "core/lua/lua_plugin.h"
#include "editor/panels/progress_tool/lv_cfg_panel.h"
#include "editor/shell/level_editor.h"
#include "farm/farmers/pelk_path.h"
#include "farm/map/pelk_area.h"
#include "platform/motion/tween/tween_engine.h"
#include "platform/reflect/convert.h"
#include "platform/scene/scene_manager.h"
#include "platform/ui/controls/recycling_list.h"
#include "platform/vendor/console/debug_console.h"
#include "services/support.h"

namespace Match3 {
namespace {

using namespace Engine;
using namespace LumoKit::Bridges;
using LumoKit::LumoLog;

void UnloadDebugPanelForRestart() {
  try {
    if (const auto console = DebugConsole::Instance()) console->DestroyPanel();
  } catch (const Error& error) {
    LumoLog::Warning("soft-restart/> unload console panel before native cleanup failed error=" + error.Message());
  }
}

// The host's own windows, which nobody would wire up again.
bool ShouldSkipLoadedCallbackCleanup(const SceneObject& root) {
  return root.Name() == "Trigger" || root.GetComponentInChildren<DebugConsole>(true) ||
         root.GetComponentInChildren<Match3Editor::LevelEditor>(true) ||
         root.GetComponentInChildren<Match3Editor::LvCfgPanel>(true);
}

// The descriptions say which members are events and callbacks, so a new widget needs no entry here.
void ClearCallbacks(Component& component) {
  const Type& type = component.GetType();
  const Value self = ToValue(component);
  for (const Field* field : type.Fields()) {
    const EventAccess* event = field->GetType().event;
    const bool is_delegate = field->GetType().Kind() == TypeKind::Function && field->setter;
    if (field->is_static || !(event || is_delegate)) continue;
    try {
      if (is_delegate) {
        field->Set(self, {});
      } else if (const Value listeners = field->Get(self); !listeners.IsNil()) {
        event->Get(listeners).Clear();
      }
    } catch (const Error& error) {
      LumoLog::WarningFormat("soft-restart/> clear {0} failed component={1} field={2} error={3}",
                             is_delegate ? "delegate" : "engine event", type, field->name, error.Message());
    }
  }
  if (auto* list = dynamic_cast<RecyclingList*>(&component)) list->ClearCallbacks();
}

void ClearLuaOwnedEngineEvents(const SceneObject& root) {
  for (const Ref<Component> component : root.GetComponentsInChildren<Component>(true)) {
    if (component) ClearCallbacks(*component);
  }
}

void ClearMainlandRuntimeCallbacks() {
  for (const auto area : FindObjectsOfType<Mainland::PelkArea>(true)) {
    area->OnArriveNewPoint.Clear();
    area->OnHarvestCrop.Clear();
  }
  for (const auto path : FindObjectsOfType<Mainland::PelkPath>(true)) {
    path->Area = nullptr;
    // The greeting is the host's own, but shared the farmer's callback with the scripts and went with it.
    path->GreetOnClick();
  }
  for (const auto crop : FindObjectsOfType<Mainland::PelkCrop>(true)) crop->Area = nullptr;
}

// Tweens may have been started since all of them were killed, by a script that heard of the reset.
void StopLuaOwnedTweens(const SceneObject& root) {
  for (TweenEngine* engine : {&TweenEngine::A(), &TweenEngine::B()}) {
    for (const Ref<Component> component : root.GetComponentsInChildren<Component>(true)) {
      if (!component) continue;
      engine->KillTarget(component->GetObject());
      engine->KillTarget(component);
    }
  }
}

void DestroyLuaOwnedObject(Ref<SceneObject> object) {
  StopLuaOwnedTweens(*object);
  ClearLuaOwnedEngineEvents(*object);
  Destroy(object);
}

void DestroyLuaOwnedObjects() {
  const auto objects = SceneManager::AllObjects(true);
  for (const std::string_view name : {"Applet", "UISystem", "Pool"}) {
    for (const Ref<SceneObject> object : objects) {
      if (object && object->Name() == name) DestroyLuaOwnedObject(object);
    }
  }
  for (const Ref<GestureBridge> bridge : FindObjectsOfType<GestureBridge>()) {
    if (bridge) DestroyLuaOwnedObject(bridge->GetObject());
  }
}

template <class... Kinds>
void DetachLuaBridges() {
  const auto detach = [](const auto& bridges) {
    for (const auto& bridge : bridges) bridge->DetachLua();
  };
  (detach(FindObjectsOfType<Kinds>()), ...);
}

}  // namespace

void StopLuaBusinessTweens() {
  TweenEngine::A().KillAll();
  TweenEngine::B().KillAll();
}

void RunNativeCleanup(SoftRestartReason reason) {
  StopLuaBusinessTweens();
  UnloadDebugPanelForRestart();
  LumoKit::Bridge::ClearLuaReferences();
  if (const auto support = Supports::Support::Inst()) support->ResetForSoftRestart(reason);
  for (const Ref<SceneObject> root : SceneManager::RootObjects()) {
    if (root && !ShouldSkipLoadedCallbackCleanup(*root)) ClearLuaOwnedEngineEvents(*root);
  }
  ClearMainlandRuntimeCallbacks();
  DetachLuaBridges<MonoBridge, GestureBridge, Physic2dBridge>();
  DestroyLuaOwnedObjects();
  RestartHooks::DropLuaRoots();
  ReleaseLuaCallbacks();
  CollectLuaCallbackReferences();
}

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
