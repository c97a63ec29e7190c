// Work that waits: a coroutine that runs at once up to its first wait and resumes on the main thread.
//
//   Task<> Toast::Show(float seconds) {
//     co_await FadeTo(1.0f);
//     co_await Seconds(seconds);
//   }
//
// A Task is a shared handle, and the work goes on when it is discarded. An error that nobody awaits is logged.
//
// Who owns a task follows from its first parameter, which for a method is its object:
// - an Object: the task is dropped when that is destroyed. Component::StartCoroutine also drops it on deactivation;
// - an object with shared_from_this: the task keeps it alive;
// - anything else: it runs until it ends, is stopped, or the world ends.
// A dropped task never resumes, its locals are destroyed, and the tasks that wait for it are dropped with it.
//
// Take parameters by value, and never make a capturing lambda a coroutine: neither outlives the first wait.
#pragma once

#include <coroutine>
#include <exception>
#include <memory>
#include <optional>
#include <utility>
#include <vector>

#include "platform/base/ref.h"

namespace Engine {

template <class T = void>
class Task;

enum class TaskStatus : uint8_t { Running, Succeeded, Failed, Stopped };

class TaskState : public std::enable_shared_from_this<TaskState> {
 public:
  virtual ~TaskState();

  TaskStatus Status() const { return status_; }
  void Stop();
  void Resume();
  // Ends the task, and resumes those that wait for it. Does nothing when it has ended already.
  void Finish(std::exception_ptr error = nullptr);
  // Raises the task's error, or an InvalidOperationError when it has no result.
  void CheckResult();
  // Somebody will look at the outcome, so a failure is not logged.
  void Observe() { observed_ = true; }
  void ReportIfUnobserved();
  // Tasks have waited for this one, and all of them have been dropped.
  bool IsAbandoned() const;
  bool IsOrphan() const { return owner_.IsSet() && !owner_.Resolve(); }

  // For awaiters, as the coroutine suspends. False when it has been dropped instead, and the awaiter with it.
  [[nodiscard]] bool Park();
  // Asks a condition that lives in the suspended task's frame, and may stop the task. True too when it has.
  template <class Condition>
  bool Ask(Condition condition) {
    executing_ = true;
    const bool answer = condition();
    return !Park() || answer;
  }
  // With `owns`, stopping this task stops the other too.
  void ParkOn(std::shared_ptr<TaskState> other, bool owns);

 private:
  friend class TaskPromiseBase;

  void DestroyFrame();
  void Drop();

  TaskStatus status_ = TaskStatus::Running;
  bool executing_ = false;
  bool observed_ = false;
  std::coroutine_handle<> frame_;
  Handle owner_;
  std::shared_ptr<const void> kept_alive_;
  std::exception_ptr error_;
  std::shared_ptr<TaskState> owned_child_;
  std::vector<std::shared_ptr<TaskState>> waiters_;
};

template <class T>
struct TaskResult : TaskState {
  std::optional<T> value;
};
template <>
struct TaskResult<void> : TaskState {};

class TaskPromiseBase {
 public:
  struct FinalAwaiter : std::suspend_always {
    template <class Promise>
    void await_suspend(std::coroutine_handle<Promise> frame) const noexcept {
      frame.promise().End();
    }
  };

  std::suspend_never initial_suspend() const noexcept { return {}; }
  FinalAwaiter final_suspend() const noexcept { return {}; }
  void unhandled_exception() noexcept { error_ = std::current_exception(); }
  const std::shared_ptr<TaskState>& State() const { return state_; }

 protected:
  explicit TaskPromiseBase(std::shared_ptr<TaskState> state) : state_(std::move(state)) {}

  template <class First, class... Rest>
  void ChooseOwner([[maybe_unused]] First& first, Rest&...) {
    if constexpr (std::derived_from<std::remove_const_t<First>, Object>) {
      state_->owner_ = first.GetHandle();
    } else if constexpr (requires { first.weak_from_this(); }) {
      state_->kept_alive_ = first.weak_from_this().lock();
    }
  }
  void ChooseOwner() {}
  void Begin(std::coroutine_handle<> frame);

 private:
  void End() noexcept;

  std::shared_ptr<TaskState> state_;
  std::exception_ptr error_;
};

template <class T>
struct TaskReturn : TaskPromiseBase {
  using TaskPromiseBase::TaskPromiseBase;
  void return_value(T value) { static_cast<TaskResult<T>&>(*State()).value.emplace(std::move(value)); }
};
template <>
struct TaskReturn<void> : TaskPromiseBase {
  using TaskPromiseBase::TaskPromiseBase;
  void return_void() {}
};

// A task whose result does not matter: enough to stop it, or to see whether it runs.
class TaskHandle {
 public:
  TaskHandle() = default;
  explicit TaskHandle(std::shared_ptr<TaskState> state) : state_(std::move(state)) {}

  explicit operator bool() const { return state_ != nullptr; }
  bool IsRunning() const { return state_ && state_->Status() == TaskStatus::Running; }
  bool IsDone() const { return !IsRunning(); }
  // A task that stops itself runs on to its next wait.
  void Stop() const {
    if (state_) state_->Stop();
  }
  const std::shared_ptr<TaskState>& State() const { return state_; }
  bool operator==(const TaskHandle&) const = default;

 protected:
  std::shared_ptr<TaskState> state_;
};

template <class T>
class Task : public TaskHandle {
 public:
  struct promise_type : TaskReturn<T> {
    template <class... Parameters>
    promise_type(Parameters&... parameters) : TaskReturn<T>(std::make_shared<TaskResult<T>>()) {
      this->ChooseOwner(parameters...);
    }
    Task get_return_object() {
      this->Begin(std::coroutine_handle<promise_type>::from_promise(*this));
      return Task(this->State());
    }
  };

  // No task at all: it counts as done, and awaiting it is an error.
  Task() = default;

  // Of a task that is done; raises its error.
  T Result() const {
    if (!state_) Detail::ThrowNullRef(typeid(TaskHandle), false);
    state_->CheckResult();
    if constexpr (!std::is_void_v<T>) return *static_cast<TaskResult<T>&>(*state_).value;
  }

  // A task that is awaited where it is made belongs to the waiter, and is stopped with it.
  auto operator co_await() const& { return Awaiter{*this, false}; }
  auto operator co_await() && { return Awaiter{*this, true}; }

 private:
  template <class>
  friend class CompletionSource;

  struct Awaiter {
    bool await_ready() const { return task.IsDone() && !(task && task.state_->Status() == TaskStatus::Stopped); }
    template <class Promise>
    void await_suspend(std::coroutine_handle<Promise> frame) const {
      frame.promise().State()->ParkOn(task.state_, owned);
    }
    T await_resume() const { return task.Result(); }

    Task task;
    bool owned;
  };

  explicit Task(std::shared_ptr<TaskState> state) : TaskHandle(std::move(state)) {}
};

// A task that is completed by hand, to await a callback. Copies share it, and the first outcome counts. Waiters resume
// inside the completing call; when the last copy goes without an outcome, they are dropped.
template <class T = void>
class CompletionSource {
 public:
  Task<T> GetTask() const { return Task<T>(shared_->state); }
  bool IsDone() const { return shared_->state->Status() != TaskStatus::Running; }

  // Both are false when there was an outcome already.
  template <class... Value>
  bool SetResult(Value&&... value) const {
    if (IsDone()) return false;
    const auto state = shared_->state;
    if constexpr (!std::is_void_v<T>) state->value.emplace(std::forward<Value>(value)...);
    state->Finish();
    return true;
  }
  bool SetError(std::exception_ptr error) const {
    if (IsDone()) return false;
    shared_->state->Finish(std::move(error));
    return true;
  }

 private:
  struct Shared {
    ~Shared() { state->Stop(); }
    const std::shared_ptr<TaskResult<T>> state = std::make_shared<TaskResult<T>>();
  };

  std::shared_ptr<Shared> shared_ = std::make_shared<Shared>();
};

// Ends when all have ended, with the first error if there was one.
Task<> WhenAll(std::vector<Task<>> tasks);

template <class T>
Task<std::vector<T>> WhenAll(std::vector<Task<T>> tasks) {
  std::vector<Task<>> waits;
  for (const Task<T>& task : tasks) waits.push_back([](Task<T> one) -> Task<> { co_await one; }(task));
  co_await WhenAll(std::move(waits));
  std::vector<T> results;
  for (const Task<T>& task : tasks) results.push_back(task.Result());
  co_return results;
}

}  // namespace Engine
