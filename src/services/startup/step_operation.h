// A step of the start-up flow: a state machine that waits for one operation after another. In a frame it moves on for
// as long as it finds them done.
#pragma once

#include "core/kit/operation_base.h"

namespace Supports {

template <class Proxy>
class StepOperation : public OperationBase {
 public:
  // It does not keep the proxy alive, and is aborted when that has gone with its hub.
  void Update() final {
    const auto proxy = proxy_.lock();
    if (!proxy && !IsDone()) Abort();
    while (!IsDone() && Advance(*proxy)) {
    }
  }

 protected:
  explicit StepOperation(std::weak_ptr<Proxy> proxy) : proxy_(std::move(proxy)) {}

  // Does the present state's work. True to go on to the next in the same frame.
  virtual bool Advance(Proxy& proxy) = 0;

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
  std::weak_ptr<Proxy> proxy_;
};

}  // namespace Supports
