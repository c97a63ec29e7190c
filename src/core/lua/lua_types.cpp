/*
 * Fills a type registry with the names by which scripts and scene files reach host classes.
 * RegisterLuaTypes includes the registrations of the other layers, then adds the bridges, the
 * scene references and the helpers. An entry ties a string to a member or a lambda, so a C++
 * member can be renamed without effect on scripts, while a changed string breaks those that use
 * it.
 */
#include "core/lua/lua_types.h"

#include "core/kit/kit_types.h"
#include "core/lua/bridges/animation_event_bridge.h"
#include "core/lua/bridges/gesture_bridge.h"
#include "core/lua/bridges/mono_bridge.h"
#include "core/lua/bridges/physic2d_bridge.h"
#include "core/lua/bridges/scene_references.h"
#include "core/lua/event_system_ext.h"
#include "core/lua/lua_plugin.h"
#include "core/lua/lua_utils.h"
#include "core/lua/profiling_service.h"
#include "platform/motion/motion_types.h"
#include "platform/motion/skeleton/skeleton_player.h"
#include "platform/reflect/describe.h"
#include "platform/reflect/library_types.h"
#include "platform/ui/ui_types.h"

using namespace Engine;
using namespace LumoKit::Bridges;
using namespace LumoKit::LuaExt;
using LuaModule::LuaPlugin;

namespace LumoKit {
namespace {

// MonoBridge, GestureBridge and Physic2dBridge offer a static Attach, called on the class, and a
// DetachLua, called on the instance. The two animation bridges have no Attach entry here; they
// expose their data and their event methods instead.
void DescribeBridges(TypeRegistry& types) {
  types.Class<MonoBridge, Component>("LumoKit.Bridges.MonoBridge")
      .Static<&MonoBridge::Attach>("Attach")
      .Method<&MonoBridge::DetachLua>("DetachLua")
      .Method<&MonoBridge::NotifyToLua>("NotifyToLua");
  types.Class<GestureBridge, Component>("LumoKit.Bridges.GestureBridge")
      .Static<&GestureBridge::Attach>("Attach")
      .Method<&GestureBridge::DetachLua>("DetachLua");
  // Detach is a lambda because scripts pass a table as the second argument, which the host's
  // function does not take. The table is ignored, and the object alone decides what is detached.
  types.Class<Physic2dBridge, Component>("LumoKit.Bridges.Physic2dBridge")
      .Static<&Physic2dBridge::Attach>("Attach")
      .Static<[](SceneObject& object, const Value& /*table*/) { Physic2dBridge::Detach(object); }>("Detach")
      .Method<&Physic2dBridge::DetachLua>("DetachLua");

  types.Class<AnimationEventBridge, Component>("LumoKit.Bridges.AnimationEventBridge")
      .Field<&AnimationEventBridge::guiSkeletonList>("guiSkeletonList")
      .Field<&AnimationEventBridge::onEvent>("onEvent")
      .Method<&AnimationEventBridge::OnSkeletonEvent>("OnSkeletonEvent")
      .Method<&AnimationEventBridge::OnAnimationEvent>("OnAnimationEvent");
  // This is plain data and not a component, so it has a constructor entry through which a script
  // can make one.
  types.Class<AnimationEventItem>("LumoKit.Bridges.AnimationEventItem")
      .Constructor<>()
      .Field<&AnimationEventItem::EventName>("EventName")
      .Field<&AnimationEventItem::Time>("Time")
      .Field<&AnimationEventItem::IsTriggered>("IsTriggered")
      .Transient();
  types.Class<TweenAnimationEventBridge, Component>("LumoKit.Bridges.TweenAnimationEventBridge")
      .Field<&TweenAnimationEventBridge::EventItems>("EventItems")
      .Property<&TweenAnimationEventBridge::EventBridge>("EventBridge")
      .Property<&TweenAnimationEventBridge::Timer>("Timer")
      .Method<&TweenAnimationEventBridge::OnBridgeEvent>("OnBridgeEvent");
}

// These components expose data and no methods. The strings match the members' spelling exactly,
// capitals included.
void DescribeSceneReferences(TypeRegistry& types) {
  types.Class<ConcernedComponents, Component>("LumoKit.LuaExt.ConcernedComponents")
      .Field<&ConcernedComponents::autoSave>("autoSave")
      .Field<&ConcernedComponents::luaDeclare>("luaDeclare")
      .Field<&ConcernedComponents::rootToken>("rootToken")
      .Field<&ConcernedComponents::names>("names")
      .Field<&ConcernedComponents::comps>("comps")
      .Field<&ConcernedComponents::i18nNames>("i18nNames")
      .Field<&ConcernedComponents::i18nComps>("i18nComps");
  types.Class<LuaComponentBinder, Component>("LumoKit.LuaExt.LuaComponentBinder")
      .Field<&LuaComponentBinder::activeScript>("activeScript")
      .Field<&LuaComponentBinder::metaName>("metaName")
      .Field<&LuaComponentBinder::metaPath>("metaPath")
      .Field<&LuaComponentBinder::compList>("compList")
      .Field<&LuaComponentBinder::itemList>("itemList")
      .Field<&LuaComponentBinder::i18nComps>("i18nComps")
      .Field<&LuaComponentBinder::i18nNames>("i18nNames");
  types.Class<InspectorLog, Component>("LumoKit.LuaExt.InspectorLog").Field<&InspectorLog::text>("text");
}

// The two GC entries look up the environment when they are called, not when they are registered.
// Types can therefore be registered before there is an environment, and after a soft restart the
// calls reach the new one; with none they raise an error. The preload script makes the class
// available as the global GC.
void DescribeHelpers(TypeRegistry& types) {
  // Functions without parameters become static properties, so a script reads EventSystemExt.IsTap
  // without calling it. Each read still runs the detector and a tap is used up by it: a second
  // read in the release frame finds no start and gives false. The tests that take an argument
  // remain functions.
  types.StaticClass("LumoKit.EventSystemExt")
      .StaticProperty<&EventSystemExt::TouchDown>("TouchDown")
      .StaticProperty<&EventSystemExt::TouchUp>("TouchUp")
      .StaticProperty<&EventSystemExt::CurrentInputPos>("CurrentInputPos")
      .StaticProperty<&EventSystemExt::IsTap>("IsTap")
      .StaticProperty<&EventSystemExt::CurrentSelectedGameObject>("CurrentSelectedGameObject")
      .Static<&EventSystemExt::IsTouchOnName>("IsTouchOnName")
      .Static<&EventSystemExt::IsTouchOnNameOrItsChildren>("IsTouchOnNameOrItsChildren")
      .Static<&EventSystemExt::IsTouchOnObject>("IsTouchOnObject")
      .Static<&EventSystemExt::IsTouchOnObjectOrItsChildren>("IsTouchOnObjectOrItsChildren")
      .Static<&EventSystemExt::IsTouchOnName_NoGC>("IsTouchOnName_NoGC")
      .Static<&EventSystemExt::IsTouchOnNameOrItsChildren_NoGC>("IsTouchOnNameOrItsChildren_NoGC");
  // Of the conversions only the one that returns text is offered here; those that return or fill a
  // Json are left to the host.
  types.StaticClass("LumoKit.LuaUtils").Static<&LuaUtils::ConvertLuaTableToJson>("ConvertLuaTableToJson");
  // IProfilingService is listed as a base beside Component, and Launch is the one member
  // registered.
  types.Class<ProfilingService, Component, IProfilingService>("LumoKit.ProfilingService")
      .Static<&ProfilingService::Launch>("Launch");

  // The host has no collector of its own: its objects go as soon as the scripts' do.
  types.StaticClass("LuaModule.GC")
      .Static<[] { Deref(LuaPlugin::LuaEnv(), "the Lua environment").GC(); }>("Collect")
      .Static<[] { return Deref(LuaPlugin::LuaEnv(), "the Lua environment").MemoryBytes(); }>("GetTotalMemory");
}

}  // namespace

void RegisterLuaTypes(TypeRegistry& types) {
  // Include receives the function itself and not the outcome of a call, so running it is left to
  // the registry.
  types.Include(&RegisterLibraryTypes);
  types.Include(&RegisterUiTypes);
  types.Include(&RegisterMotionTypes);
  types.Include(&RegisterKitTypes);
  DescribeBridges(types);
  DescribeSceneReferences(types);
  DescribeHelpers(types);
}

}  // namespace LumoKit
