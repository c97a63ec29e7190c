// A run or a step of the start-up flow: a state machine that waits for one operation after another. In a frame it moves
// on for as long as it finds them done.
#pragma once

#include "core/kit/operations/operation_base.h"
#include "services/support.h"

namespace Supports {

class StepOperation : public OperationBase {
 public:
  // It belongs to the hub of its making, and is aborted once that has been destroyed.
  void Update() final {
    const auto hub = hub_.lock();
    while (!IsDone()) {
      if (!hub || !hub->IsInitialized()) return Abort();
      if (!Advance(*hub)) return;
    }
  }

 protected:
  // Does the present state's work. True to go on to the next in the same frame.
  virtual bool Advance(Support& hub) = 0;

  // Whether `held` is done. It is asked for when there is none.
  template <class Op, class Ask>
  static bool Ended(std::shared_ptr<Op>& held, Ask ask) {
    if (!held) held = ask();
    return held->IsDone();
  }

  // Whether it has succeeded. Its failure becomes the step's.
  template <class Op, class Ask>
  bool Passed(std::shared_ptr<Op>& held, Ask ask) {
    if (Ended(held, ask) && held->IsFailure()) SetFailure(*held, held->Error());
    return held->IsSuccess();
  }

 private:
  std::weak_ptr<Support> hub_ = Support::Inst();
};

}  // namespace Supports
