/*
 * Gives a task a status and an error text, and tells callbacks when it ends. Run wraps the work in
 * Follow, which leads to Succeed or Fail; both go through End, which takes effect once.
 */
#include "platform/packages/package_operation.h"

#include "platform/base/errors.h"
#include "platform/base/log.h"

namespace Engine {

void PackageOperation::OnCompleted(Action<std::shared_ptr<PackageOperation>> callback) {
  if (!callback) return;
  if (IsDone()) {
    CatchAndLog([&] { callback(shared_from_this()); });
  } else {
    callbacks_.push_back(std::move(callback));
  }
}

void PackageOperation::Run(Task<> work) { Own(Follow(std::move(work))); }

void PackageOperation::Own(TaskHandle task) {
  // The work may have ended the operation before its task arrives here.
  if (IsDone()) return task.Stop();
  status_ = PackageStatus::Processing;
  tasks_.push_back(std::move(task));
}

Task<> PackageOperation::Follow(Task<> work) {
  try {
    co_await std::move(work);
  } catch (...) {
    Fail(ErrorMessage(std::current_exception()));
  }
  // Does nothing after a failure, since End has already run.
  Succeed();
}

void PackageOperation::End(PackageStatus status, std::string error) {
  if (IsDone()) return;
  // Stopped tasks or callbacks may drop the last other owner.
  const auto self = shared_from_this();
  status_ = status;
  error_ = std::move(error);
  for (const TaskHandle& task : std::exchange(tasks_, {})) task.Stop();
  // One by one, since a callback may drop those after it.
  while (!callbacks_.empty()) {
    auto callback = std::move(callbacks_.front());
    callbacks_.erase(callbacks_.begin());
    OnCompleted(std::move(callback));
  }
}

}  // namespace Engine
