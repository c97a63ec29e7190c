/*
 * Hands places to waiting tasks in order: Release passes its place straight to the first waiter
 * not abandoned, and raises the count only when none is left.
 */
#include "platform/scene/semaphore.h"

namespace Engine {

Task<> Semaphore::Wait() {
  const CompletionSource<> turn;
  if (free_ > 0) {
    --free_;
    turn.SetResult();
  } else {
    waiting_.push_back(turn);
  }
  return turn.GetTask();
}

void Semaphore::Release() {
  while (!waiting_.empty()) {
    const CompletionSource<> turn = std::move(waiting_.front());
    waiting_.pop_front();
    if (turn.GetTask().State()->IsAbandoned()) continue;
    turn.SetResult();
    return;
  }
  ++free_;
}

}  // namespace Engine
