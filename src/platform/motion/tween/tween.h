// A handle to a tween of a TweenEngine. Settings chain:
//
//   TweenEngine::A().Scale(transform, 1.2f, 0.3f).SetEase(Ease::OutBack).OnComplete(Bind<&Panel::Close>(this));
//
// Once the tween is dead every operation does nothing and every question is answered with false or 0. A callback may
// start, complete or kill any tween, its own included; its error is logged.
#pragma once

#include <memory>
#include <string>

#include "platform/base/delegate.h"
#include "platform/motion/tween/ease.h"

namespace Engine {

class AnimationCurve;
class TweenState;

enum class LoopType : int32_t { Restart, Yoyo, Incremental };
LUMO_ENUM_NAMES(LoopType, Restart, Yoyo, Incremental)

class Tween {
 public:
  Tween() = default;
  explicit Tween(Handle state) : state_(state) {}

  // Unset, Custom and a missing or empty curve give the engine's default. The curve is read from time 0 to 1.
  Tween SetEase(Ease ease) const;
  Tween SetCurve(std::shared_ptr<AnimationCurve> curve) const;
  // Nothing is read or written until the delay is over. Less than 0 is none.
  Tween SetDelay(float seconds) const;
  // How often it plays in all; a negative count is for ever.
  Tween SetLoops(int32_t count, LoopType type = LoopType::Restart) const;
  Tween SetUnscaled(bool unscaled = true) const;
  // Without this it stays when complete, to be rewound or restarted.
  Tween SetAutoKill(bool auto_kill = true) const;
  // What KillTarget finds it by, and what it dies with. A tween of an object's property begins with that object.
  Tween SetTarget(Ref<Object> target) const;
  Tween SetId(std::string id) const;
  // Whether to warn if its target is destroyed before it completes; see TweenEngine::WarnOnDestroyedTarget.
  Tween SetWarnIfTargetDestroyed(bool warn) const;

  // Each adds a callback. That of completion runs once, after the last loop.
  Tween OnStart(const Action<>& callback) const;
  Tween OnUpdate(const Action<>& callback) const;
  Tween OnComplete(const Action<>& callback) const;

  // A new tween plays by itself, from the next Animation phase.
  Tween Play() const;
  Tween PlayBackwards() const;
  Tween Pause() const;
  // Back to before its delay, and paused. It keeps the start value that it has read.
  void Rewind() const;
  void Restart() const;
  // Jumps to the end, which for an endless tween is that of the present loop.
  void Complete() const;
  void Kill(bool complete = false) const;

  bool IsActive() const { return state_.Resolve() != nullptr; }
  bool IsPlaying() const;
  bool IsComplete() const;
  // Of all loops, without the delay.
  float Duration() const;
  float Elapsed() const;

  bool operator==(const Tween&) const = default;

 protected:
  friend class Sequence;

  TweenState* State() const;

 private:
  template <class Change>
  Tween With(Change change) const;

  Handle state_;
};

// Tweens and callbacks on one line of time. A tween that is put in must have all its settings and must not have
// started; from then on the sequence plays it, and it dies with the sequence. Its delay counts from its place.
class Sequence : public Tween {
 public:
  using Tween::Tween;

  // After everything so far.
  Sequence Append(Tween tween) const;
  Sequence AppendInterval(float seconds) const;
  Sequence AppendCallback(const Action<>& callback) const;
  // At the same time as what was appended last.
  Sequence Join(Tween tween) const;
  Sequence Insert(float time, Tween tween) const;
  Sequence InsertCallback(float time, const Action<>& callback) const;
};

}  // namespace Engine
