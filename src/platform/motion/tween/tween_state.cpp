/*
 * Keeps a tween's clock and turns its time into values. Step moves the time by a frame and passes
 * it to Seek, which begins the tween once its delay is over, shows the moment and finishes it at
 * the end. MomentAt splits the time into a loop and a fraction, Eased bends the fraction, and
 * Apply writes the result. Callbacks may kill or rewind the tween in between, so Seek and Finish
 * check its state again after raising them.
 */
#include "platform/motion/tween/tween_state.h"

#include <algorithm>
#include <cmath>

#include "platform/base/log.h"
#include "platform/base/mathf.h"
#include "platform/motion/animation_curve.h"
#include "platform/motion/tween/tween_engine.h"

namespace Engine {
namespace {

// A sum of frame times that misses the end by rounding alone must not cost another frame.
constexpr double kEndTolerance = 1e-6;
// Keeps the loop number of a tiny, endless tween within its type.
constexpr double kMostLoops = 1e15;

}  // namespace

TweenState::TweenState(float duration) : duration_(duration > 0 ? duration : 0) {}

double TweenState::TotalTime() const {
  // An endless tween without length counts as a single loop, so its total stays finite.
  if (loops_ < 0 && duration_ > 0) return Mathf::kInfinity;
  return double{delay_} + double{duration_} * std::max(loops_, 1);
}

void TweenState::Step(float delta) {
  if (backwards_) {
    // Set before Seek, so that a callback's own Play or Pause stands. Once the start is reached
    // the time drops to 0, which shows the start value and makes a later Play wait through the
    // delay again.
    playing_ = elapsed_ - delta > delay_;
    return Seek(playing_ ? elapsed_ - delta : 0, true);
  }
  Seek(elapsed_ + delta, true);
  const bool extras_matter = extras_ && (extras_->curve || !extras_->on_update.IsEmpty());
  if (started_ && playing_ && !backwards_ && !extras_matter && !is_sequence_ && elapsed_ >= delay_ && duration_ > 0) {
    rate_ = 1 / duration_;
    // Ends just short of the first loop's end, so that this edge is left to Seek. With a delay of
    // 0.5 and a duration of 2 it is 2.499999.
    plain_until_ = double{delay_} + duration_ - kEndTolerance;
  }
}

TweenState::Moment TweenState::MomentAt(double time) const {
  Moment moment{0, 0};
  if (time >= TotalTime()) {
    moment = {std::max(loops_, 1) - 1, 1};
  } else if (time > delay_) {
    // The instant between two loops belongs to the earlier one.
    const double loops = std::min((time - delay_) / duration_, kMostLoops), whole = std::max(std::ceil(loops) - 1, 0.0);
    // With no delay and a duration of 2, time 5 is 2.5 loops, so loop 2 at 0.5; time 4 is loop 1
    // at 1. The duration cannot be 0 here, since the total would then equal the delay.
    moment = {static_cast<int64_t>(whole), static_cast<float>(loops - whole)};
  }
  // Odd loops run back, so a yoyo of 2 loops ends at its start value.
  if (loop_type_ == LoopType::Yoyo && moment.loop % 2 == 1) moment.fraction = 1 - moment.fraction;
  return moment;
}

void TweenState::Seek(double time, bool audible) {
  if (dead_) return;
  if (IsOrphan()) return Abandon();
  const bool at_end = time >= TotalTime() - kEndTolerance, was_waiting = elapsed_ < delay_;
  if (at_end && complete_) return;
  plain_until_ = 0;
  complete_ = false;
  elapsed_ = at_end ? TotalTime() : std::max(time, 0.0);
  // Nothing is shown while the delay runs. A started tween that is taken back from beyond its
  // delay still goes on, to show its start value once.
  if (time < delay_ && !at_end && (was_waiting || !started_)) return;
  if (!std::exchange(started_, true)) {
    Begin();
    Raise(&Extras::on_start);
  }
  const double shown = elapsed_;
  // At the end the exact total is used, because a time that falls short by rounding would show a
  // fraction just under 1.
  if (!dead_) Show(MomentAt(at_end ? shown : time), audible);
  if (audible) Raise(&Extras::on_update);
  // A callback may have killed, rewound or completed the tween meanwhile.
  if (at_end && elapsed_ == shown) Finish(audible);
}

void TweenState::Finish(bool audible) {
  if (dead_ || std::exchange(complete_, true)) return;
  playing_ = false;
  if (audible) Raise(&Extras::on_complete);
  // The completion callback may have restarted the tween, hence the second look at the flag. A
  // nested tween stays, as its sequence may play it again and kills it in the end.
  if (complete_ && auto_kill_ && !nested_) Kill();
}

void TweenState::Show(Moment moment, bool) {
  // Halfway through its third loop a linear tween gets 2 + 0.5, so Apply must expect progress
  // beyond 1.
  const float laps = loop_type_ == LoopType::Incremental ? static_cast<float>(moment.loop) : 0;
  Apply(laps + Eased(moment.fraction));
}

float TweenState::Eased(float fraction) const {
  if (extras_ && extras_->curve) return extras_->curve->Evaluate(fraction);
  // The ends bypass the formula, as some formulas miss them slightly. A curve is asked even there
  // and may end elsewhere.
  return fraction > 0 && fraction < 1 ? ease_(fraction) : fraction;
}

void TweenState::Complete() {
  // Makes an endless tween finite at its present loop: at 2.5 loops the count becomes 3.
  if (loops_ < 0) loops_ = static_cast<int32_t>(std::min<int64_t>(MomentAt(elapsed_).loop + 1, INT32_MAX));
  // Asked by a callback while the end is being shown: showing it again would never stop.
  if (started_ && elapsed_ == TotalTime()) return Finish(true);
  if (!CatchAndLog([&] { Seek(TotalTime(), true); })) Kill();
}

void TweenState::Kill() {
  // Makes a repeated kill harmless and keeps the engine's count of dead tweens right.
  if (std::exchange(dead_, true)) return;
  Retire();
  playing_ = false;
  plain_until_ = 0;
  target_ = {};
  ++engine_->dead_;
  extras_.reset();
  Release();
}

void TweenState::Abandon() {
  if (warn_ && engine_->WarnOnDestroyedTarget) {
    Log::Warning("A tween's target was destroyed before its end, so its completion callback does not run");
  }
  Kill();
}

TweenState::Extras& TweenState::EditExtras() {
  if (!extras_) extras_ = std::make_unique<Extras>();
  return *extras_;
}

void TweenState::Raise(Event<> Extras::* event) {
  // A callback's error is logged and the tween goes on, whereas one from Begin or Apply leaves
  // Seek.
  if (extras_) CatchAndLog([&] { (*extras_.*event).Invoke(); });
}

}  // namespace Engine
