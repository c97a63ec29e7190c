#include "platform/motion/motion_types.h"

#include "platform/motion/animation_curve.h"
#include "platform/reflect/describe.h"
#include "platform/ui/ui_types.h"

namespace Engine {
namespace {

void RegisterCurves(TypeRegistry& types) {
  types.Enum<WeightedMode>("Engine.WeightedMode");
  types.Enum<CurveShape>("Engine.CurveShape");
  types.Class<Keyframe>("Engine.Keyframe")
      .Constructor<>()
      .Factory<[](float time, float value, float in, float out) { return Keyframe{time, value, in, out}; }>()
      .Defaults(0, 0)
      .Field<&Keyframe::Time>("Time")
      .Field<&Keyframe::Value>("Value")
      .Field<&Keyframe::InTangent>("InTangent")
      .Field<&Keyframe::OutTangent>("OutTangent")
      .Field<&Keyframe::InWeight>("InWeight")
      .Field<&Keyframe::OutWeight>("OutWeight")
      .Field<&Keyframe::Weighted>("Weighted");
  types.Class<AnimationCurve>("Engine.AnimationCurve")
      .Constructor<>()
      .Constructor<std::vector<Keyframe>>()
      .Property<[](const AnimationCurve& curve) { return curve.Keys(); }, &AnimationCurve::SetKeys>("Keys")
      .Property<&AnimationCurve::Length>("Length")
      .Static<&AnimationCurve::Linear>("Linear")
      .Static<&AnimationCurve::EaseInOut>("EaseInOut")
      .Method<&AnimationCurve::Evaluate>("Evaluate")
      .Method<&AnimationCurve::AddKey>("AddKey")
      .Method<&AnimationCurve::MoveKey>("MoveKey")
      .Method<&AnimationCurve::RemoveKey>("RemoveKey");
}

}  // namespace

void RegisterMotionTypes(TypeRegistry& types) {
  types.Include(RegisterUiTypes);
  RegisterCurves(types);
  RegisterTweenTypes(types);
}

}  // namespace Engine
