/*
 * Carries out the operations of a tween handle on the state behind it. Setters and controls go
 * through With, which resolves the handle, applies a change and returns the handle for chaining;
 * when nothing resolves, the change is skipped. Most changes only set fields that the engine's
 * next update reads, while Rewind, Complete and Kill act at once and may run setters or callbacks.
 * Questions check that the tween is active before they read its state.
 */
#include "platform/motion/tween/tween.h"

#include <algorithm>

#include "platform/motion/animation_curve.h"
#include "platform/motion/tween/tween_engine.h"
#include "platform/motion/tween/tween_state.h"

namespace Engine {

TweenState* Tween::State() const { return static_cast<TweenState*>(state_.Resolve()); }

template <class Change>
Tween Tween::With(Change change) const {
  // A callback may overwrite the handle through which this runs.
  const Tween self = *this;
  if (TweenState* state = State()) {
    // Step works out this time from the settings and the play state, so a change to them must void
    // it. The next full step may set it again.
    state->plain_until_ = 0;
    change(*state);
  }
  return self;
}

Tween Tween::SetEase(Ease ease) const {
  return With([&](TweenState& tween) {
    tween.ease_ = tween.engine_->FormulaOrDefault(ease);
    // Eased prefers a curve to the formula, so a curve left here would hide the new ease.
    if (tween.extras_) tween.extras_->curve = nullptr;
  });
}

Tween Tween::SetCurve(std::shared_ptr<AnimationCurve> curve) const {
  if (!curve || curve->Keys().empty()) return SetEase(Ease::Unset);
  return With([&](TweenState& tween) { tween.EditExtras().curve = std::move(curve); });
}

Tween Tween::SetDelay(float seconds) const {
  // Written so that a NaN also becomes 0.
  return With([&](TweenState& tween) { tween.delay_ = seconds > 0 ? seconds : 0; });
}

Tween Tween::SetLoops(int32_t count, LoopType type) const {
  return With([&](TweenState& tween) {
    tween.loops_ = count;
    tween.loop_type_ = type;
  });
}

Tween Tween::SetUnscaled(bool unscaled) const {
  return With([&](TweenState& tween) { tween.unscaled_ = unscaled; });
}

Tween Tween::SetAutoKill(bool auto_kill) const {
  return With([&](TweenState& tween) { tween.auto_kill_ = auto_kill; });
}

Tween Tween::SetTarget(Ref<Object> target) const {
  return With([&](TweenState& tween) { tween.target_ = target.GetHandle(); });
}

Tween Tween::SetId(std::string id) const {
  return With([&](TweenState& tween) { tween.EditExtras().id = std::move(id); });
}

Tween Tween::SetWarnIfTargetDestroyed(bool warn) const {
  return With([&](TweenState& tween) { tween.warn_ = warn; });
}

Tween Tween::OnStart(const Action<>& callback) const {
  return callback ? With([&](TweenState& tween) { tween.EditExtras().on_start.Add(callback); }) : *this;
}

Tween Tween::OnUpdate(const Action<>& callback) const {
  return callback ? With([&](TweenState& tween) { tween.EditExtras().on_update.Add(callback); }) : *this;
}

Tween Tween::OnComplete(const Action<>& callback) const {
  return callback ? With([&](TweenState& tween) { tween.EditExtras().on_complete.Add(callback); }) : *this;
}

Tween Tween::Play() const {
  return With([](TweenState& tween) {
    tween.backwards_ = false;
    // A complete tween has nothing left to play forwards; it must be rewound first, as Restart
    // does.
    tween.playing_ = !tween.complete_;
  });
}

Tween Tween::PlayBackwards() const {
  return With([](TweenState& tween) {
    tween.backwards_ = true;
    // A tween that has not started has no way to go back, so it stops instead.
    tween.playing_ = tween.started_;
  });
}

Tween Tween::Pause() const {
  return With([](TweenState& tween) { tween.playing_ = false; });
}

void Tween::Rewind() const {
  With([](TweenState& tween) {
    tween.playing_ = false;
    // A time below 0 lies before even a delay of 0, so a tween that has not started is not begun
    // by this, and one without any length does not count as at its end.
    tween.Seek(-1, false);
  });
}

void Tween::Restart() const {
  // Showing the start value may run a setter that overwrites this handle; the copy makes Play
  // reach the same tween. Play must come second, since it does not set a complete tween going.
  const Tween self = *this;
  self.Rewind();
  self.Play();
}

void Tween::Complete() const {
  With([](TweenState& tween) { tween.Complete(); });
}

void Tween::Kill(bool complete) const {
  With([&](TweenState& tween) {
    // Completing may already have killed the tween by its auto-kill; the second kill then returns
    // at once.
    if (complete) tween.Complete();
    tween.Kill();
  });
}

bool Tween::IsPlaying() const { return IsActive() && State()->playing_; }

bool Tween::IsComplete() const { return IsActive() && State()->complete_; }

// Infinite for an endless tween that has a length. A delay of 0.5 and 3 loops of 1 second total
// 3.5, which gives 3.
float Tween::Duration() const { return IsActive() ? static_cast<float>(State()->TotalTime() - State()->delay_) : 0; }

float Tween::Elapsed() const {
  return IsActive() ? static_cast<float>(std::max(State()->elapsed_ - State()->delay_, 0.0)) : 0;
}

}  // namespace Engine
