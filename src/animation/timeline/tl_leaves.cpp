/*
 * Holds the leaf nodes of a timeline: delays, switches for objects and behaviours, a number tween
 * and an animator state. Each does its work in Step and calls Stop when it is done. The switches
 * and the tween also bring about their end state in Stop, so stopping them early still leaves the
 * final value.
 */
#include "animation/timeline/tl_leaves.h"

#include "platform/motion/clips/animator.h"
#include "platform/scene/scene_object.h"

namespace Timeline {

using namespace Engine;

Ref<SceneObject> AsSceneObject(Ref<Object> target) {
  const auto object = target.As<SceneObject>();
  if (target && !object) throw InvalidCastError(target.ToString() + " is no scene object");
  return object;
}

void TlDelay::Step(float delta_time) {
  _timer += delta_time;
  if (_timer >= _delay) Stop();
}

void TlDelayWrap::Vary(float delta_time) {
  _timer += delta_time;
  // The inner node starts only once the timer is past the delay; at exactly the delay it waits for
  // another step, whereas TlDelay already ends there.
  if (_timer <= _delay) return;
  const TlNodePtr inner = _inner;
  if (inner && !inner->IsOver()) inner->Step(delta_time);
  if (!inner || inner->IsOver()) Stop();
}

void TlDelayWrap::Free() {
  // The member is cleared before the inner node stops, so a repeated call finds nothing to stop.
  if (const TlNodePtr inner = std::exchange(_inner, nullptr)) inner->Stop();
}

void TlDelayWrap::Skip() {
  if (const TlNodePtr inner = _inner) {
    // A step of 0 starts an inner node that the delay was still holding back, before it is
    // skipped.
    inner->Step(0);
    inner->Skip();
  }
  TlNode::Skip();
}

TlActive::TlActive(bool active, Ref<Object> target) : _target(AsSceneObject(target)), _active(active) {}

void TlActive::Step(float) {
  if (IsOver()) return;
  _target->SetActive(_active);
  Stop();
}

void TlActive::Stop() {
  if (!IsOver() && _target) _target->SetActive(_active);
  TlNode::Stop();
}

void TlActiveList::Step(float) {
  for (const Ref<SceneObject> object : _list) object->SetActive(_active);
  Stop();
}

void TlActiveList::Stop() {
  if (IsOver()) return;
  for (const Ref<SceneObject> object : _list) {
    if (object) object->SetActive(_active);
  }
  TlNode::Stop();
}

void TlEnable::Step(float) {
  _behaviour->SetEnabled(_enable);
  Stop();
}

void TlEnable::Stop() {
  if (!IsOver() && _behaviour) _behaviour->SetEnabled(_enable);
  TlNode::Stop();
}

TlNumberTween::TlNumberTween(Action<float> progress, float from, float to, float duration, EasingMethod ease)
    : _from(from),
      _to(to),
      _duration(duration),
      _progress(std::move(progress)),
      _ease(ease ? ease : EasingMethods::Linear) {}

void TlNumberTween::Step(float delta_time) {
  if (IsOver()) return;
  if (_duration <= _elapsed) return Stop();
  // The value is taken before the time is added. With a duration of 1 and steps of 0.5, the tween
  // reports the shares 0 and 0.5, and the third step stops it at the end value. A duration of 0
  // stops above, before the division.
  const float value = _ease(Mathf::Min(_elapsed / _duration, 1));
  _elapsed += delta_time;
  if (_progress) _progress(_from + value * (_to - _from));
}

void TlNumberTween::Stop() {
  // The callback is taken out first, since it may stop this node again.
  if (const Action<float> progress = std::exchange(_progress, nullptr)) progress(_to);
  TlNode::Stop();
}

void TlAnimatorPlay::Step(float) {
  constexpr float kNearlyDone = 0.99f;
  if (IsOver()) return;
  if (!_animator || !_animator->GetObject().ActiveInHierarchy()) return Stop();
  if (std::exchange(_first, false)) {
    _animator->SetEnabled(true);
    _animator->Play(_stateName, 0, 0.0f);
    if (!_waitFinish) Stop();
    return;
  }
  const AnimatorStateInfo state = _animator->GetCurrentAnimatorStateInfo(0);
  // Checked from the second step on. Having moved to another state also counts as finished.
  if (!state.IsName(_stateName) || state.NormalizedTime >= kNearlyDone) Stop();
}

}  // namespace Timeline
