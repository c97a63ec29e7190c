/*
 * A facade that passes tween requests to one of two backends, looked up at each call from a
 * selection kept in the world. The methods pack loose arguments into TweenSettings, settle what a
 * missing ease means, and leave the tweening to the backend. The helpers at the end work out the
 * control point and the sampled points of a curved flight, which PlaneFly hands over ready-made.
 * Since the choice is made per call, a switch affects later calls only, and a kill goes to the
 * backend selected at that time.
 */
#include "animation/tween/utween.h"

#include "animation/tween/utween_backend.h"
#include "core/kit/logging/lumo_log.h"
#include "platform/motion/bezier_path.h"
#include "platform/render/sprite_renderer.h"
#include "platform/scene/scene_object.h"
#include "platform/scene/world.h"

namespace Match3::Animation {
namespace {

using namespace Engine;

// The limit that CalcPathPoints hands to its count check before it allocates the points.
constexpr size_t kMostPathPoints = 1'000'000;

struct Selection {
  // Backend B is in use until SetTweenBackend says otherwise.
  UTween::TweenBackendType backend = UTween::TweenBackendType::BackendB;
};

// For the operations whose default follows engine A's on both backends.
Ease OrGlobalDefault(UTween::OptionalEase ease) { return ease.value_or(TweenEngine::A().DefaultEase); }

// Passes a missing ease on as Unset, which leaves the choice to the backend.
Ease OrBackendDefault(UTween::OptionalEase ease) { return ease.value_or(Ease::Unset); }

}  // namespace

UTween::TweenBackendType UTween::TweenBackend() { return World::Get<Selection>().backend; }

void UTween::SetTweenBackend(int32_t backend) {
  // 1 selects backend B; every other number, not just 0, selects A.
  World::Get<Selection>().backend = backend == 1 ? TweenBackendType::BackendB : TweenBackendType::BackendA;
}

const UTweenBackend& UTween::Backend() { return UseBackendB() ? UTweenBackendB() : UTweenBackendA(); }

void UTween::Move(Ref<Transform> target, float x, float y, float z, float duration, Callback call, float delay,
                  OptionalEase ease) {
  // The settings are filled by position: duration, delay, ease, curve, end callback. Without an
  // ease this takes engine A's default even on backend B, unlike LocalMove, which passes Unset.
  Backend().Move(target, {x, y, z}, {duration, delay, OrGlobalDefault(ease), nullptr, call});
}

void UTween::LocalMove(Ref<Transform> target, float x, float y, float z, float duration, Callback call, float delay,
                       OptionalEase ease) {
  // Loop count and loop type come from that method's own defaults, so plain and looping local
  // moves share one path.
  LocalMoveWithLoop(target, x, y, z, duration, std::move(call), delay, ease);
}

void UTween::LocalMoveWithLoop(Ref<Transform> target, float x, float y, float z, float duration, Callback call,
                               float delay, OptionalEase ease, int32_t loop, LoopType loop_type) {
  Backend().LocalMove(target, {x, y, z}, {duration, delay, OrBackendDefault(ease), nullptr, call, loop, loop_type});
}

void UTween::Scale(Ref<Transform> target, float scale, float duration, Callback call, float delay, OptionalEase ease,
                   bool warn_if_target_destroyed) {
  ScaleVector(target, scale, scale, scale, duration, std::move(call), delay, ease, warn_if_target_destroyed);
}

void UTween::ScaleVector(Ref<Transform> target, float x, float y, float z, float duration, Callback call, float delay,
                         OptionalEase ease, bool warn_if_target_destroyed) {
  TweenSettings settings{duration, delay, OrBackendDefault(ease), nullptr, call};
  // Set by name, because the initializer above stops at the callback.
  settings.warn_if_target_destroyed = warn_if_target_destroyed;
  Backend().ScaleVector(target, {x, y, z}, settings);
}

void UTween::ScaleWithLoop(Ref<Transform> target, float scale, float duration, Callback call, float delay,
                           OptionalEase ease, int32_t loop, LoopType loop_type) {
  // The warning flag is not offered here and keeps the default of TweenSettings.
  Backend().ScaleVector(target, Vector3::One() * scale,
                        {duration, delay, OrBackendDefault(ease), nullptr, call, loop, loop_type});
}

void UTween::Rotate(Ref<Transform> target, float x, float y, float z, float duration, bool is_local, Callback call,
                    float delay, OptionalEase ease, bool warn_if_target_destroyed) {
  TweenSettings settings{duration, delay, OrGlobalDefault(ease), nullptr, call};
  settings.warn_if_target_destroyed = warn_if_target_destroyed;
  Backend().Rotate(target, {x, y, z}, is_local, settings);
}

void UTween::Value(float start_value, float end_value, float duration, Action<float> on_value, Callback call,
                   float delay, OptionalEase ease, std::shared_ptr<AnimationCurve> curve) {
  // Without a receiver nothing is started, so the end callback does not run either.
  if (!on_value) return;
  Backend().Value(start_value, end_value, on_value, {duration, delay, OrGlobalDefault(ease), curve, call});
}

void UTween::ValueThrough(Delegate<float()> getter, Action<float> setter, float end_value, float duration,
                          Callback call, float delay, OptionalEase ease) {
  if (!getter || !setter) return;
  // The getter itself is passed on, so reading the start value is left to the backend.
  Backend().Value(getter, end_value, setter, {duration, delay, OrGlobalDefault(ease), nullptr, call});
}

void UTween::SettleStep2Booster(Ref<SceneObject> mover, float start_x, float start_y, float target_x, float target_y,
                                float duration, float delay) {
  // The jump to the start happens at once and not after the delay, so the mover waits there. Both
  // points lie at z = 0 in world space.
  mover->GetTransform().SetPosition({start_x, start_y, 0});
  Backend().Move(mover->GetTransform(), {target_x, target_y, 0}, {duration, delay});
}

void UTween::KillTweenOnTransform(Ref<Transform> target, bool complete) {
  if (target) Backend().KillTweenOnTransform(target, complete);
}

void UTween::FadeAllChildSprite(Ref<Transform> root, float duration, float value, OptionalEase ease, float delay,
                                bool reset, float start) {
  const std::vector<Ref<SpriteRenderer>> sprites = root->GetComponentsInChildren<SpriteRenderer>();
  if (sprites.empty()) LumoKit::LumoLog::Debug("There are not sprite in children !!!! " + root->ToString());
  for (const Ref<SpriteRenderer> sprite : sprites) {
    // The reset replaces the whole colour, so a tint is lost, and it takes effect before the delay
    // has passed.
    if (reset) sprite->Color = Color::White().WithAlpha(start);
    // FadeSprite takes the value before the duration, the reverse of this method's order. Each
    // sprite gets a fade of its own.
    FadeSprite(sprite, value, duration, delay, nullptr, ease);
  }
}

void UTween::FadeSprite(Ref<SpriteRenderer> sprite, float value, float duration, float delay, Callback call,
                        OptionalEase ease) {
  Backend().FadeSprite(sprite, value, {duration, delay, OrBackendDefault(ease), nullptr, call});
}

void UTween::PathBezier(Ref<Transform> mover, float tx, float ty, float tz, float cx, float cy, float cz,
                        float duration, bool is_local, float delay, Ease ease, Callback call) {
  const Vector3 control{cx, cy, cz};
  // The backend's path has two control points, and the single one given here serves as both.
  Backend().PathBezier(mover, {{tx, ty, tz}, control, control, is_local}, {duration, delay, ease, nullptr, call});
}

void UTween::PlaneFly(Ref<Transform> plane, float tx, float ty, float duration, float interpolate, float ctrl_scale,
                      int32_t point_count, Ease ease) {
  // The flight is laid out from the local position, so tx and ty are in the parent's space, and
  // the target's z is 0.
  const Vector3 start = plane->LocalPosition(), target{tx, ty, 0};
  const Vector3 control = CalcCtrlPoint(start, target, interpolate, ctrl_scale);
  Backend().PlaneFly(plane, target, control, CalcPathPoints(start, control, target, point_count), {duration, 0, ease});
}

// Starts from a point between start and target and pushes it out at a right angle to the line, by
// the full distance times ctrl_scale. From (0, 0) to (10, 0) with interpolate 0.5 and ctrl_scale
// 0.2, the middle is (5, 0), the push is 10 * 0.2 = 2 and the result is (5, 2).
Vector3 UTween::CalcCtrlPoint(Vector3 start, Vector3 target, float interpolate, float ctrl_scale, int32_t rotate) {
  const Vector3 middle = Vector3::Lerp(start, target, interpolate), back = middle - target;
  // The perpendicular turns over with the direction of flight, and this sign turns it back: from
  // (10, 0) to (0, 0) the result is (5, 2) again, above the line.
  const int32_t upper_side = start.x < target.x ? 1 : -1;
  // A rotate other than 0 replaces the automatic side. Its size counts as well as its sign: 2
  // doubles the push, and -1 puts it below a flight to the right.
  const auto side = static_cast<float>(rotate != 0 ? rotate : upper_side);
  return middle + Vector3{back.y, -back.x, 0}.Normalized() * (Vector3::Distance(start, target) * side * ctrl_scale);
}

std::vector<Vector3> UTween::CalcPathPoints(Vector3 start, Vector3 control, Vector3 target, int32_t point_count) {
  std::vector<Vector3> points(CheckIndex(point_count, kMostPathPoints));
  for (size_t i = 0; i < points.size(); ++i) {
    // Counting from i + 1 leaves out the start and makes the target the last point: a count of 4
    // samples t at 0.25, 0.5, 0.75 and 1.
    points[i] = QuadraticBezier(start, control, target, static_cast<float>(i + 1) / static_cast<float>(point_count));
  }
  return points;
}

}  // namespace Match3::Animation
