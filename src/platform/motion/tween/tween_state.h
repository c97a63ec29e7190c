// What a Tween handle names: the clock of one tween. A subclass says what its progress does. Killing it lets go of all
// callbacks at once; the engine frees the memory later, so that no callback can pull it away under a running method.
#pragma once

#include <memory>
#include <string>

#include "platform/base/event.h"
#include "platform/motion/tween/tween.h"

namespace Engine {

class TweenEngine;

class TweenState : public Object {
 public:
  // Where in its loops a tween stands.
  struct Moment {
    int64_t loop;
    // From 0 to 1, already turned round on the way back of a yoyo.
    float fraction;
  };

  void Advance(float scaled, float unscaled) {
    if (IsOrphan()) return Abandon();
    const float delta = unscaled_ ? unscaled : scaled;
    if (const double next = elapsed_ + delta; next < plain_until_) {
      elapsed_ = next;
      Apply(ease_(static_cast<float>(next - delay_) * rate_));
    } else if (playing_ && !nested_) {
      Step(delta);
    }
  }

  // `time` includes the delay. Callbacks run only if it is `audible`.
  void Seek(double time, bool audible);
  void Complete();
  void Kill();
  // The delay and all loops.
  double TotalTime() const;

 protected:
  explicit TweenState(float duration);

  // Once, when the delay is over: read the start value.
  virtual void Begin() {}
  // 0 is the start value and 1 the end value; an ease or an incremental loop may go beyond them.
  virtual void Apply(float progress) = 0;
  virtual void Show(Moment moment, bool audible);
  virtual void Release() {}

  float Eased(float fraction) const;
  // The target is gone.
  void Abandon();

 private:
  friend class SequenceState;
  friend class Tween;
  friend class TweenEngine;

  // What most tweens do without, kept apart so that stepping many touches little memory.
  struct Extras {
    std::string id;
    std::shared_ptr<AnimationCurve> curve;
    Event<> on_start, on_update, on_complete;
  };

  bool IsOrphan() const { return target_.IsSet() && !target_.Resolve(); }
  void Step(float delta);
  void Finish(bool audible);
  Moment MomentAt(double time) const;
  Extras& EditExtras();
  void Raise(Event<> Extras::* event);

  bool unscaled_ = false;
  bool playing_ = true;
  bool nested_ = false;
  bool dead_ = false;
  Handle target_;
  double elapsed_ = 0;
  // Until this time a step does nothing but write the value. Whatever changes the tween sets it to 0.
  double plain_until_ = 0;
  EaseFunction ease_ = nullptr;
  float delay_ = 0;
  float rate_ = 0;  // 1 / duration_, during plain steps.
  float duration_;
  int32_t loops_ = 1;
  LoopType loop_type_ = LoopType::Restart;
  bool started_ = false;
  bool complete_ = false;
  bool backwards_ = false;
  bool auto_kill_ = true;
  bool warn_ = false;
  bool is_sequence_ = false;
  bool scripted_ = false;
  TweenEngine* engine_ = nullptr;
  std::unique_ptr<Extras> extras_;
};

}  // namespace Engine
