#include <algorithm>
#include <cmath>
#include <vector>

#include "platform/base/errors.h"
#include "platform/base/log.h"
#include "platform/motion/tween/tween_engine.h"
#include "platform/motion/tween/tween_state.h"

namespace Engine {

class SequenceState final : public TweenState {
 public:
  SequenceState() : TweenState(0) { is_sequence_ = true; }

  // The time at which the next appended thing begins, which is also where later joins go.
  float OpenEnd() { return joint_ = duration_; }
  float Joint() const { return joint_; }

  void Insert(float time, TweenState* tween) {
    if (!tween) return;
    if (tween->nested_ || tween->started_ || tween->engine_ != engine_ || Within(*tween)) {
      throw InvalidOperationError("Only a new tween of the same engine can join a sequence");
    }
    if (std::isinf(tween->TotalTime())) throw InvalidOperationError("An endless tween cannot join a sequence");
    auto* const inner = tween->is_sequence_ ? static_cast<SequenceState*>(tween) : nullptr;
    if (inner && inner->depth_ == kMaxDepth) throw InvalidOperationError("The sequences are nested too deeply");
    Add({time, tween, nullptr}, static_cast<float>(tween->TotalTime()));
    tween->nested_ = true;
    if (!inner) return;
    inner->outer_ = this;
    depth_ = std::max(depth_, inner->depth_ + 1);
  }

  void Insert(float time, const Action<>& callback, float length = 0) { Add({time, nullptr, callback}, length); }

 private:
  struct Item {
    float time;
    Ref<TweenState> tween;
    Action<> callback;
  };

  // Earlier than anything, so that what stands at time 0 is still to come.
  static constexpr float kBeforeStart = -1;
  // Playing and killing recurse into the inner sequences.
  static constexpr int32_t kMaxDepth = 256;

  bool Within(const TweenState& tween) const { return &tween == this || (outer_ && outer_->Within(tween)); }

  void Add(Item item, float length) {
    if (started_ || nested_) throw InvalidOperationError("A sequence cannot grow once it has started or is nested");
    item.time = item.time > 0 ? item.time : 0;
    duration_ = std::max(duration_, item.time + std::max(length, 0.0f));
    items_.insert(std::ranges::upper_bound(items_, item.time, {}, &Item::time), std::move(item));
  }

  void Show(Moment moment, bool audible) override {
    if (const int64_t left = std::exchange(loop_, moment.loop); left != moment.loop) LeaveLoop(left, audible);
    const bool rewound = !audible && moment.fraction == 0;
    Sweep(rewound ? kBeforeStart : Eased(moment.fraction) * duration_, audible);
  }

  // Plays out the loop that is being left, and stands at the side from which the present one is entered.
  void LeaveLoop(int64_t left, bool audible) {
    const bool onwards = loop_ > left;
    const auto edge = [&](int64_t loop, bool far) {
      return far != (loop_type_ == LoopType::Yoyo && loop % 2 == 1) ? duration_ : kBeforeStart;
    };
    Sweep(edge(left, onwards), audible);
    Sweep(edge(loop_, !onwards), false);
  }

  void Apply(float progress) override { Sweep(progress * duration_, true); }

  // On the way back the later tweens give way first, so that the earliest one's start value is what remains.
  void Sweep(float to, bool audible) {
    const float from = std::exchange(swept_to_, to);
    const bool forwards = to >= from;
    // A callback that kills the sequence empties the list; one that seeks in it has done the rest of this sweep.
    for (size_t i = 0; i < items_.size() && swept_to_ == to; ++i) {
      const Item& item = items_[forwards ? i : items_.size() - 1 - i];
      if (item.time > std::max(from, to)) continue;
      if (TweenState* tween = item.tween.Get()) {
        const double time = to >= duration_ ? tween->TotalTime() : double{to} - item.time;
        if (!CatchAndLog([&] { tween->Seek(time, audible && forwards); })) tween->Kill();
      } else if (item.callback && audible && forwards && item.time > from) {
        CatchAndLog(item.callback);
      }
    }
  }

  void Release() override {
    for (const Item& item : std::exchange(items_, {})) {
      if (item.tween) item.tween->Kill();
    }
  }

  std::vector<Item> items_;  // In order of time.
  Ref<SequenceState> outer_;
  int32_t depth_ = 1;
  float joint_ = 0;
  float swept_to_ = kBeforeStart;
  int64_t loop_ = 0;
};

namespace {

template <class Change>
Sequence Edit(Sequence handle, TweenState* state, Change change) {
  if (auto* sequence = dynamic_cast<SequenceState*>(state)) change(*sequence);
  return handle;
}

}  // namespace

Sequence TweenEngine::NewSequence() {
  auto state = std::make_unique<SequenceState>();
  const Sequence sequence(state->GetHandle());
  Start(std::move(state)).SetEase(Ease::Linear);
  return sequence;
}

Sequence Sequence::Append(Tween tween) const {
  return Edit(*this, State(), [&](SequenceState& self) { self.Insert(self.OpenEnd(), tween.State()); });
}

Sequence Sequence::AppendInterval(float seconds) const {
  return Edit(*this, State(), [&](SequenceState& self) { self.Insert(self.OpenEnd(), Action<>(), seconds); });
}

Sequence Sequence::AppendCallback(const Action<>& callback) const {
  return Edit(*this, State(), [&](SequenceState& self) { self.Insert(self.OpenEnd(), callback); });
}

Sequence Sequence::Join(Tween tween) const {
  return Edit(*this, State(), [&](SequenceState& self) { self.Insert(self.Joint(), tween.State()); });
}

Sequence Sequence::Insert(float time, Tween tween) const {
  return Edit(*this, State(), [&](SequenceState& self) { self.Insert(time, tween.State()); });
}

Sequence Sequence::InsertCallback(float time, const Action<>& callback) const {
  return Edit(*this, State(), [&](SequenceState& self) { self.Insert(time, callback); });
}

}  // namespace Engine
