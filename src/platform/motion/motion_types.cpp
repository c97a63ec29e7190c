/*
 * Registers the motion types under the names that scripts and scene files use. RegisterMotionTypes
 * is the entry point: it includes the UI types first, describes curves and splines with the two
 * local functions, and leaves the rest to functions defined elsewhere.
 */
#include "platform/motion/motion_types.h"

#include "platform/motion/animation_curve.h"
#include "platform/motion/spline.h"
#include "platform/reflect/describe.h"
#include "platform/ui/ui_types.h"

namespace Engine {
namespace {

void RegisterCurves(TypeRegistry& types) {
  types.Enum<WeightedMode>("Engine.WeightedMode");
  types.Enum<CurveShape>("Engine.CurveShape");
  // The factory fills Keyframe's first four members by position, so their order in the struct
  // matters. The defaults stand for the two tangents, and the members after them keep their
  // initial values.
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
  // The lambda for Keys returns a value even where Keys() yields a reference; new keys go in
  // through SetKeys. Length has a getter alone.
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

void RegisterSplines(TypeRegistry& types) {
  // Only z has a default, so a knot made from 3 and 4 stands at (3, 4, 0).
  types.Class<SplineKnot>("Engine.SplineKnot")
      .Constructor<>()
      .Factory<[](float x, float y, float z) { return SplineKnot{{x, y, z}}; }>()
      .Defaults(0)
      .Field<&SplineKnot::Position>("Position")
      .Field<&SplineKnot::TangentIn>("TangentIn")
      .Field<&SplineKnot::TangentOut>("TangentOut");
  types.Class<SplineContainer, Component>("Engine.SplineContainer")
      .Property<&SplineContainer::Knots, &SplineContainer::SetKnots>("Knots")
      .Property<&SplineContainer::Closed, &SplineContainer::SetClosed>("Closed")
      .Property<&SplineContainer::Length>("Length")
      .Method<[](const SplineContainer& spline,
                 float fraction) -> std::pair<Vector3 /*position*/, Vector3 /*tangent*/> {
        // Repacks the PathPoint as a pair, which spares scripts a type of its own for the result.
        const PathPoint point = spline.Evaluate(fraction);
        return {point.position, point.tangent};
      }>("Evaluate");
}

}  // namespace

// A new group of motion types needs its call here, or scripts will not find it.
void RegisterMotionTypes(TypeRegistry& types) {
  types.Include(RegisterUiTypes);
  RegisterCurves(types);
  RegisterSplines(types);
  RegisterTweenTypes(types);
  RegisterClipTypes(types);
  RegisterSkeletonTypes(types);
  RegisterParticleTypes(types);
}

}  // namespace Engine
