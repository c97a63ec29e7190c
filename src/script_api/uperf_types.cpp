// Describes UPerf, and EngineProxy, which repeats a part of it under short names.

#include "platform/motion/clips/animation.h"
#include "platform/motion/clips/animator.h"
#include "platform/motion/particles/particle_system.h"
#include "platform/motion/skeleton/skeleton_player.h"
#include "platform/reflect/describe.h"
#include "platform/render/camera.h"
#include "platform/render/sprite_renderer.h"
#include "platform/render/tilemap.h"
#include "platform/scene/scene_object.h"
#include "platform/ui/graphics/image.h"
#include "platform/ui/graphics/mask.h"
#include "platform/ui/layout/layout_element.h"
#include "platform/ui/text/text_graphic.h"
#include "script_api/proxies/engine_proxy.h"
#include "script_api/script_api_types.h"
#include "script_api/uperf.h"

using namespace Engine;
using namespace Match3;
using Match3::Lua::Proxy::EngineProxy;

namespace ScriptApi {
namespace {

// A method of the particle system on the object itself. Without one it does nothing, and answers false or 0.
template <auto Method, class... Args>
auto OnParticles(SceneObject& object, Args... args) {
  // The result type comes from the method itself. decltype does not evaluate its operand, so a
  // null pointer does no harm there. The parameter types are listed at each use, as float is for
  // SetTime, because the address of this template can only be taken once they are fixed. A use has
  // to list every parameter of the method, even one with a default value, since a call through a
  // member pointer does not apply defaults.
  ParticleSystem* system = object.GetComponent<ParticleSystem>().Get();
  using Result = decltype((system->*Method)(args...));
  // Result() is false for a bool, 0 for a number and, for a method that returns void, a valid void
  // expression, so one line serves questions and commands alike. For ParticleCount a script thus
  // reads 0 both for an object without a system and for a system that has no particles.
  return system ? (system->*Method)(args...) : Result();
}

// Offers the functions under their native names. The strings are separate from the code, so
// renaming a function in UPerf does not rename it for the scripts. ForgetAnimationKeys is left out
// on purpose of the table's users here: this class lets a script add animation names but not clear
// them. A function that is added to UPerf needs a line here before a script can call it through
// this class.
void DescribeUPerf(TypeRegistry& types) {
  // A script can create an object of this class, but needs none, since what follows is all static.
  types.Class<UPerf>("Match3.UPerf")
      .Constructor<>()
      .Static<&UPerf::SetTweenBackend>("SetTweenBackend")
      .Static<&UPerf::SetSizeDelta>("SetSizeDelta")
      .Static<&UPerf::SetPosition>("SetPosition")
      .Static<&UPerf::SetLocalPosition>("SetLocalPosition")
      .Static<&UPerf::SetAnchoredPosition>("SetAnchoredPosition")
      .Static<&UPerf::SetAnchoredPosition3D>("SetAnchoredPosition3D")
      .Static<&UPerf::SetRotate>("SetRotate")
      .Static<&UPerf::SetLocalRotate>("SetLocalRotate")
      .Static<&UPerf::SetScale>("SetScale")
      .Static<&UPerf::SetOrder>("SetOrder")
      .Static<&UPerf::SetOrderAndLocalPos>("SetOrderAndLocalPos")
      .Static<&UPerf::SetLocalPosAndLocalRotate>("SetLocalPosAndLocalRotate")
      .Static<&UPerf::SetLocalPosAndRotateZAndScaleX>("SetLocalPosAndRotateZAndScaleX")
      .Static<&UPerf::SetLocalPosAndScale>("SetLocalPosAndScale")
      .Static<&UPerf::SetRotateZAndLocalScale>("SetRotateZAndLocalScale")
      .Static<&UPerf::SetRotateAndLocalScale>("SetRotateAndLocalScale")
      .Static<&UPerf::SetUIPos2DAndRotate>("SetUIPos2DAndRotate")
      .Static<&UPerf::SetPositionByTarget>("SetPositionByTarget")
      .Static<&UPerf::SetPositionByTargetAndOffset>("SetPositionByTargetAndOffset")
      .Static<&UPerf::CopyTranformByTarget>("CopyTranformByTarget")
      .Static<&UPerf::RelAnchoredPosition>("RelAnchoredPosition")
      .Static<&UPerf::SetLookForward>("SetLookForward")
      .Static<&UPerf::ObjIsNull>("ObjIsNull")
      .Static<&UPerf::SkeletonIsNull>("SkeletonIsNull")
      .Static<&UPerf::SetImageColor>("SetImageColor")
      .Static<&UPerf::SetSpriteRendererColor>("SetSpriteRendererColor")
      .Static<&UPerf::ScreenPointToWorldPointInRectangle>("ScreenPointToWorldPointInRectangle")
      .Static<&UPerf::Screen2World>("Screen2World")
      .Static<&UPerf::World2Screen>("World2Screen")
      .Static<&UPerf::CacheAnimationKey>("CacheAnimationKey")
      .Static<&UPerf::PlayIntAnimation>("PlayIntAnimation")
      .Static<&UPerf::PlayTriggerAnimation>("PlayTriggerAnimation")
      .Static<&UPerf::PlayAnimation>("PlayAnimation")
      .Static<&UPerf::PlayFloatAnimation>("PlayFloatAnimation")
      .Static<&UPerf::PlayBoolAnimation>("PlayBoolAnimation")
      .Static<&UPerf::ResetTrigger>("ResetTrigger")
      .Static<&UPerf::SetTileMapMatrix>("SetTileMapMatrix")
      .Static<&UPerf::SetTileColor>("SetTileColor")
      .Static<&UPerf::SetValidTextExString>("SetValidTextExString")
      .Static<&UPerf::HideSlot>("HideSlot");
}

// The first lines point at the same UPerf functions that DescribeUPerf offers, so a change to one
// of them reaches the scripts under two names. Their side effects come along: Tf_lpXY_lsXY with
// (x, y, 2, 3) is SetLocalPosAndScale, so it also sets the local z to 0 and the z scale to 1.
void DescribeEngineProxy(TypeRegistry& types) {
  // The lambdas turn member functions into free ones that take the object as their first
  // parameter, the same shape as the UPerf functions have. The particle lines take a SceneObject
  // and look its system up on every call, through OnParticles, except for Particle_Play, which is
  // EngineProxy's own function. Defaults belongs to its place in the chain here as well, so new
  // lines must not separate it from its method.
  types.Class<EngineProxy>("Match3.Lua.Proxy.EngineProxy")
      .Static<&UPerf::SetPosition>("Tf_position")
      .Static<&UPerf::SetLocalPosition>("Tf_localPosition")
      .Static<&UPerf::SetAnchoredPosition>("Tf_anchoredPosition")
      .Static<&UPerf::SetAnchoredPosition3D>("Tf_anchoredPosition3D")
      .Static<&UPerf::SetRotate>("Tf_rotation_Euler")
      .Static<&UPerf::SetLocalRotate>("Tf_localRotation_Euler")
      .Static<&UPerf::SetScale>("Tf_localScale")
      .Static<&UPerf::SetLocalPosAndRotateZAndScaleX>("Tf_lpXY_lrZ_lsX")
      .Static<&UPerf::SetLocalPosAndLocalRotate>("Tf_lpXY_lr")
      .Static<&UPerf::SetLocalPosAndScale>("Tf_lpXY_lsXY")
      .Static<&UPerf::SetRotateZAndLocalScale>("Tf_lrZ_lsXY")
      .Static<&UPerf::SetRotateAndLocalScale>("Tf_lr_lsXY")
      .Static<&UPerf::SetUIPos2DAndRotate>("Tf_ap_lr")
      .Static<&UPerf::SetOrder>("SG_sortingOrder")
      .Static<&UPerf::SetOrderAndLocalPos>("SetOrderAndLocalPos")
      .Static<&UPerf::RelAnchoredPosition>("RelAnchoredPosition")
      .Static<&UPerf::ObjIsNull>("ObjIsNull")
      .Static<&UPerf::SetPositionByTarget>("GO_CopyPosition")
      .Static<[](Transform& child, Ref<Transform> parent, bool stays) { child.SetParent(parent, stays); }>(
          "Tf_SetParent")
      .Static<[](Transform& child) { child.SetAsFirstSibling(); }>("Tf_SetAsFirstSibling")
      .Static<&EngineProxy::SpriteFromFile>("SpriteFromFile")
      .Static<&EngineProxy::RectMask2D_Padding>("RectMask2D_Padding")
      .Static<&EngineProxy::RectMask2D_Softness>("RectMask2D_Softness")
      .Static<[](LayoutElement& element) { return element.PreferredWidth(); }>("LayoutElement_GetPreferredW")
      .Static<[](LayoutElement& element) { return element.PreferredHeight(); }>("LayoutElement_GetPreferredH")
      .Static<&EngineProxy::LayoutElement_SetPreferredWH>("LayoutElement_SetPreferredWH")
      .Static<[](Animation& animation, std::string_view name) { return animation.GetState(name); }>("GetAnimationState")
      .Static<&OnParticles<&ParticleSystem::IsPlaying>>("Particle_isPlaying")
      .Static<&OnParticles<&ParticleSystem::IsEmitting>>("Particle_isEmitting")
      .Static<&OnParticles<&ParticleSystem::IsStopped>>("Particle_isStopped")
      .Static<&OnParticles<&ParticleSystem::IsPaused>>("Particle_isPaused")
      .Static<&OnParticles<&ParticleSystem::ParticleCount>>("Particle_particleCount")
      .Static<&OnParticles<&ParticleSystem::Time>>("Particle_time")
      .Static<&OnParticles<&ParticleSystem::SetTime, float>>("Particle_time_set")
      .Static<&OnParticles<&ParticleSystem::Simulate, float, bool, bool, bool>>("Particle_Simulate")
      .Defaults(true, true)
      .Static<&EngineProxy::Particle_Play>("Particle_Play")
      .Static<&OnParticles<&ParticleSystem::Pause, bool>>("Particle_Pause")
      .Static<&OnParticles<&ParticleSystem::Stop, bool>>("Particle_Stop")
      .Static<&OnParticles<&ParticleSystem::Clear, bool>>("Particle_Clear")
      .Static<&OnParticles<&ParticleSystem::IsLive, bool>>("Particle_IsAlive")
      .Static<&OnParticles<&ParticleSystem::Emit, int32_t>>("Particle_Emit");
}

}  // namespace

// Serves as one part of RegisterScriptApiTypes, which passes this function to the registry.
void RegisterSetterTypes(TypeRegistry& types) {
  DescribeUPerf(types);
  DescribeEngineProxy(types);
}

}  // namespace ScriptApi
