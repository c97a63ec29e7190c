/*
 * Turns a list of clips and events into one running sequence. For each clip, Play picks a tween by
 * the property, resolves its start and end from the value that the target has at that moment, adds
 * delay and ease, and joins it to the sequence; events become callbacks inserted at their own
 * delay. A clip that cannot be served yields an empty tween and a warning, and the loop goes on
 * with the next. The sequence handle is what later stops and queries work on, so it has to be the
 * one of the latest play.
 */
#include "animation/tween/tween_clip_animator.h"

#include <algorithm>
#include <span>

#include "animation/tween/find_by_id.h"
#include "core/kit/logging/lumo_log.h"
#include "platform/base/random.h"
#include "platform/motion/bezier_path.h"
#include "platform/motion/clips/animator.h"
#include "platform/motion/tween/tween_engine.h"
#include "platform/ui/canvas_group.h"

namespace Match3::Animation {
namespace {

using namespace Engine;
using LumoKit::LumoLog;

// The list itself may be null, which reads here as an empty one, so callers can loop without a
// check. The span points into the list and must not outlive it.
template <class T>
std::span<const T> ItemsOf(const List<T>& list) {
  return list ? *list : std::span<const T>();
}

// Callers chain target, delay and ease on the result without a check, so they rely on an empty
// Tween accepting these calls.
Tween Unfit(const AnimClip& clip, std::string_view needed) {
  LumoLog::WarningFormat("[CorvelAnimator] {0} requires {1}.", clip.property, needed);
  return {};
}

Tween VectorTween(const AnimClip& clip, Vector3 current, Action<Vector3> write) {
  const auto [start, end] = clip.ResolveVectors(current);
  return TweenEngine::B().Between(start, end, clip.duration, std::move(write));
}

Tween AnchoredTween(const AnimClip& clip, Ref<RectTransform> box) {
  if (!box) return Unfit(clip, "RectTransform");
  const Vector3 current = ToVector3(box->AnchoredPosition());
  // Only x and y are written back, so a z in the clip's vectors has no effect on an anchored
  // position.
  const auto place = [box](Vector3 position) { box->SetAnchoredPosition(position.XY()); };
  if (clip.property == AnimProperty::AnchoredPosition) return VectorTween(clip, current, place);
  const auto [start, end] = clip.ResolveVectors(current);
  // The random spread is drawn once here and captured, so the path stays fixed during a play,
  // while the next play may take another.
  const Vector3 control = clip.ResolveBezierControlPoint(current, true);
  // The tween runs the curve's parameter, not the position, so the ease shapes progress along the
  // path. At t = 0.5 the point is a quarter start, half control and a quarter end.
  return TweenEngine::B().Between(0, 1, clip.duration,
                                  [=](float t) { place(QuadraticBezier(start, control, end, t)); });
}

Tween AlphaTween(const AnimClip& clip, Ref<CanvasGroup> group) {
  if (!group) return Unfit(clip, "CanvasGroup");
  const auto [start, end] = clip.ResolveFloats(group->Alpha());
  // The tween's target is the canvas group here, while the other properties use the transform.
  return TweenEngine::B().Between(start, end, clip.duration, Bind<&CanvasGroup::SetAlpha>(group)).SetTarget(group);
}

Tween TweenOf(const AnimClip& clip, Ref<Transform> target) {
  const auto of_transform = [&](Vector3 current, Action<Vector3> write) {
    return VectorTween(clip, current, std::move(write)).SetTarget(target);
  };
  switch (clip.property) {
    using enum AnimProperty;
    case Scale: return of_transform(target->LocalScale(), Bind<&Transform::SetLocalScale>(target));
    case LocalPosition: return of_transform(target->LocalPosition(), Bind<&Transform::SetLocalPosition>(target));
    case Rotation: return of_transform(target->LocalEulerAngles(), Bind<&Transform::SetLocalEulerAngles>(target));
    case AnchoredPosition:
    case QuadraticBezier: return AnchoredTween(clip, target.As<RectTransform>()).SetTarget(target);
    case Alpha: return AlphaTween(clip, target->GetComponent<CanvasGroup>());
  }
  // The switch has no default, so a number that is no member of the enum ends up here.
  LumoLog::WarningFormat("[CorvelAnimator] Unsupported property: {0}", static_cast<int32_t>(clip.property));
  return {};
}

// Empty for an event that lacks its object.
Action<> CallbackOf(const AnimEvent& event) {
  if (event.type == AnimEventType::SetActive && event.target) {
    // The event is captured by value, so later edits to the list do not reach a sequence that is
    // already built.
    return Guarded(event.target, [event] { event.target->SetActive(event.activate); });
  }
  // A SetActive event without a target also leaves here, because its type is not AnimatorPlay. An
  // AnimatorPlay event needs a state name besides its animator.
  if (event.type != AnimEventType::AnimatorPlay || !event.animator || event.stateName.empty()) return nullptr;
  return Guarded(event.animator, [event] {
    // The animator may have been left disabled, so it is enabled before the state is played.
    event.animator->SetEnabled(true);
    event.animator->Play(event.stateName, 0, 0.0f);
  });
}

// Property and mode keep their defaults, Scale and Absolute, so from and to are final scales and
// not multiples of the current one.
AnimClip PopClip(float delay, float duration, float from, float to) {
  return {.delay = delay,
          .duration = duration,
          .ease = BackendBEase::OutBack,
          .startVector = Vector3::One() * from,
          .endVector = Vector3::One() * to};
}

}  // namespace

// CurrentToAbsolute ignores startVector. Relative works per axis: a scale of 2 with vectors of 1
// and 1.25 runs from 2 to 2.5, while a position of 100 with 0 and 50 runs from 100 to 150.
std::pair<Vector3, Vector3> AnimClip::ResolveVectors(Vector3 current) const {
  if (mode == ClipMode::CurrentToAbsolute) return {current, endVector};
  if (mode != ClipMode::Relative) return {startVector, endVector};
  if (property == AnimProperty::Scale) return {startVector * current, endVector * current};
  return {startVector + current, endVector + current};
}

// For a current alpha of 0.5, a Relative clip from 0 to 1 runs from 0 to 0.5. If the current alpha
// is 0, both ends become 0.
std::pair<float, float> AnimClip::ResolveFloats(float current) const {
  if (mode == ClipMode::CurrentToAbsolute) return {current, endFloat};
  const float factor = mode == ClipMode::Relative ? current : 1;
  return {startFloat * factor, endFloat * factor};
}

// Only Absolute takes the control point as it stands; the other two modes add it to the current
// position.
Vector3 AnimClip::ResolveBezierControlPoint(Vector3 current, bool randomize) const {
  Vector3 control = mode == ClipMode::Absolute ? controlPoint : controlPoint + current;
  if (!randomize || controlPointRandomRange == Vector3{}) return control;
  for (int32_t axis = 0; axis < 3; ++axis) {
    // Each axis draws its own number. A range of 40 shifts the control point by at most 20 either
    // way.
    control[axis] += Random::Shared().Range(-0.5f, 0.5f) * controlPointRandomRange[axis];
  }
  return control;
}

// The second clip's delay equals the first one's duration, so they run back to back: up to 1.25 in
// 0.35 seconds, then down to 1 at 0.6.
TweenClipAnimator::TweenClipAnimator()
    : clips(MakeList({PopClip(0, 0.35f, 1, 1.25f), PopClip(0.35f, 0.25f, 1.25f, 1)})) {}

void TweenClipAnimator::Play() {
  // The old sequence has to be killed before the handle is overwritten, or it would go on writing
  // to the same target with nothing left to stop it by.
  StopTween();
  if (ItemsOf(clips).empty() && ItemsOf(events).empty()) return;
  sequence_ = TweenEngine::B().NewSequence();
  sequence_.SetTarget(this);
  for (const AnimClip& clip : ItemsOf(clips)) {
    // Every clip is resolved now, before any of them has moved the target, so two Relative clips
    // on one property both build on the same current value.
    const Tween tween = TweenOf(clip, ResolvedTarget()).SetDelay(clip.delay);
    clip.HasCustomCurve() ? tween.SetCurve(clip.customCurve) : tween.SetEase(EaseMapper::ToBackendAEase(clip.ease));
    sequence_.Join(tween);
  }
  for (const AnimEvent& event : ItemsOf(events)) {
    if (const Action<> callback = CallbackOf(event)) sequence_.InsertCallback(event.delay, callback);
  }
}

// The latest end counts, not the sum: the default clips give the larger of 0.35 and 0.35 + 0.25,
// which is 0.6. Clips and events that Play would leave out count as well.
float TweenClipAnimator::TotalDuration() const {
  float total = 0;
  for (const AnimClip& clip : ItemsOf(clips)) total = std::max(total, clip.delay + clip.duration);
  for (const AnimEvent& event : ItemsOf(events)) total = std::max(total, event.delay);
  return total;
}

Ref<TweenClipAnimator> TweenClipAnimator::GetWithId(std::string_view id) {
  return FindById(*this, &TweenClipAnimator::ID, id);
}

}  // namespace Match3::Animation
