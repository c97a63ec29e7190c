// Awaits a task and moves its result out, where a plain co_await copies it: for a large result that nobody else reads.
//
//   Bytes body = co_await TakeResult(Download(url));
#pragma once

#include <utility>

#include "platform/scene/task.h"

namespace Engine {

template <class T>
auto TakeResult(Task<T>&& task) {
  using Copying = decltype(std::move(task).operator co_await());
  struct Moving : Copying {
    T await_resume() const {
      TaskState& state = *this->task.State();
      state.CheckResult();
      return *std::move(static_cast<TaskResult<T>&>(state).value);
    }
  };
  if (!task) Detail::ThrowNullRef(typeid(TaskHandle), false);
  return Moving{std::move(task).operator co_await()};
}

}  // namespace Engine
