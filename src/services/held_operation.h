// For the services that keep the operation which they started, and give it out again when they are asked again.
#pragma once

#include <memory>
#include <string>
#include <utility>

#include "core/kit/operations/operation_base.h"
#include "platform/reflect/convert.h"

namespace Supports {

// A held operation may be null.

template <class Op>
bool IsPending(const std::shared_ptr<Op>& held) {
  return held && !held->IsDone();
}

template <class Op>
bool HasSucceeded(const std::shared_ptr<Op>& held) {
  return held && held->IsSuccess();
}

template <class Op>
bool HasFailed(const std::shared_ptr<Op>& held) {
  return held && held->IsFailure();
}

// Drops its callbacks and forgets it. It is not stopped.
template <class Op>
void Erase(std::shared_ptr<Op>& held) {
  if (held) std::exchange(held, nullptr)->Clear();
}

// The same, and one that is still running is aborted.
template <class Op>
void AbortAndErase(std::shared_ptr<Op>& held) {
  if (IsPending(held)) held->Abort();
  Erase(held);
}

// Holds and performs a new operation. The result is a copy, since performing it may already erase the held one.
template <class Op, class... Args>
std::shared_ptr<Op> StartHeld(std::shared_ptr<Op>& held, const LumoKit::Operation::Callback& on_completed,
                              Args&&... args) {
  const auto started = held = std::make_shared<Op>(std::forward<Args>(args)...);
  started->Completed().Add(on_completed);
  started->Perform();
  return started;
}

// Performs the same object again, without its former callbacks, so that whoever kept it sees it running.
template <class Op>
std::shared_ptr<Op> Rerun(std::shared_ptr<Op>& held) {
  if (!held) held = std::make_shared<Op>();
  const auto started = held;
  started->Clear();
  started->Perform();
  return started;
}

// The record that an operation succeeded with; null until then.
template <class Record>
std::shared_ptr<Record> ResultOf(const LumoKit::Operation& operation) {
  return Engine::FromValue<std::shared_ptr<Record>>(operation.Object());
}

// For log lines.
inline std::string ErrorJson(const OperationBase& operation) {
  return operation.Error() ? operation.Error()->ToJsonString() : "";
}

}  // namespace Supports
