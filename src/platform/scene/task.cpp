/*
 * Carries a coroutine task from wait to wait until it ends through Finish or Drop. A wait links
 * two tasks: the awaited one lists the waiter in waiters_, and the waiter keeps one that it owns
 * in owned_child_. Success or failure resumes the waiters, while a stop drops them too. While
 * executing_ is set the frame is running and must not be destroyed, so Stop then leaves a mark,
 * which Park or Finish acts on.
 */
#include "platform/scene/task.h"

#include <algorithm>

#include "platform/base/errors.h"
#include "platform/base/log.h"
#include "platform/scene/task_scheduler.h"
#include "platform/scene/world.h"

namespace Engine {

TaskState::~TaskState() { ReportIfUnobserved(); }

void TaskState::ReportIfUnobserved() {
  if (error_ && !std::exchange(observed_, true)) Log::Exception(error_);
}

void TaskState::CheckResult() {
  observed_ = true;
  if (error_) std::rethrow_exception(error_);
  if (status_ != TaskStatus::Succeeded) throw InvalidOperationError("The task is still running, or was stopped");
}

bool TaskState::IsAbandoned() const {
  return !waiters_.empty() && std::ranges::all_of(waiters_, [](const auto& waiter) {
    return waiter->status_ != TaskStatus::Running || waiter->IsOrphan();
  });
}

void TaskState::Stop() {
  if (status_ != TaskStatus::Running) return;
  status_ = TaskStatus::Stopped;
  if (!executing_) Drop();
}

void TaskState::Drop() {
  const auto self = shared_from_this();
  // The child goes first: it may refer to this task's locals. If it is executing, it runs on to its next wait, and
  // comes back here when it has gone.
  if (auto child = std::move(owned_child_)) {
    child->Stop();
    if (child->frame_ && std::ranges::count(child->waiters_, self) > 0) {
      owned_child_ = std::move(child);
      return;
    }
  }
  DestroyFrame();
  for (const auto& waiter : std::exchange(waiters_, {})) {
    // A waiter put off is one that has stopped already but had to wait in Drop for this task. Stop
    // would return at once for it, as it no longer runs, and its frame would stay.
    const bool put_off = waiter->status_ == TaskStatus::Stopped && waiter->owned_child_ == self;
    put_off ? waiter->Drop() : waiter->Stop();
  }
}

void TaskState::DestroyFrame() {
  if (!frame_) return;
  if (auto* scheduler = World::Find<TaskScheduler>()) scheduler->Forget(*this);
  // frame_ is cleared first, so a local's destructor that leads back here finds nothing to
  // destroy. kept_alive_ goes last, as those locals may still use that object.
  std::exchange(frame_, nullptr).destroy();
  kept_alive_.reset();
}

void TaskState::Resume() {
  if (status_ != TaskStatus::Running) return;
  if (IsOrphan()) return Stop();
  const auto self = shared_from_this();
  owned_child_.reset();
  executing_ = true;
  frame_.resume();
}

bool TaskState::Park() {
  executing_ = false;
  if (IsOrphan()) status_ = TaskStatus::Stopped;
  if (status_ == TaskStatus::Running) return true;
  Drop();
  return false;
}

void TaskState::ParkOn(std::shared_ptr<TaskState> other, bool owns) {
  const auto self = shared_from_this();
  // A completion source has no frame, and belongs to whoever completes it.
  if (owns && other->frame_) owned_child_ = other;
  if (!Park()) return;
  if (other->status_ == TaskStatus::Stopped) return Stop();
  other->waiters_.push_back(self);
}

void TaskState::Finish(std::exception_ptr error) {
  const auto self = shared_from_this();
  executing_ = false;
  if (status_ == TaskStatus::Stopped) {
    if (error) Log::Exception(error);
    return Drop();
  }
  if (status_ != TaskStatus::Running) return;
  status_ = error ? TaskStatus::Failed : TaskStatus::Succeeded;
  error_ = std::move(error);
  DestroyFrame();
  for (const auto& waiter : std::exchange(waiters_, {})) waiter->Resume();
  // Told after the waiters have resumed, which gave them the chance to look at the error.
  if (auto* scheduler = World::Find<TaskScheduler>(); scheduler && error_) scheduler->NoteFailure(self);
}

void TaskPromiseBase::Begin(std::coroutine_handle<> frame) {
  state_->frame_ = frame;
  state_->executing_ = true;
  if (auto* scheduler = World::Find<TaskScheduler>()) scheduler->Track(*state_);
}

void TaskPromiseBase::End() noexcept {
  // This promise goes with the frame, inside the call.
  const auto state = state_;
  state->Finish(std::move(error_));
}

Task<> WhenAll(std::vector<Task<>> tasks) {
  // Marked before the first wait, so that a failure further down the list is not logged meanwhile.
  for (const Task<>& task : tasks) {
    if (task) task.State()->Observe();
  }
  std::exception_ptr first_error;
  for (const Task<>& task : tasks) {
    try {
      co_await task;
    } catch (...) {
      // First means first in the list, not in time: if tasks 1 and 3 fail, the error of task 1 is
      // raised, even when 3 failed earlier.
      if (!first_error) first_error = std::current_exception();
    }
  }
  if (first_error) std::rethrow_exception(first_error);
}

}  // namespace Engine
