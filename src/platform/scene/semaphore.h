// Lets a limited number of tasks through at a time, first come first served. Main thread only.
#pragma once

#include <deque>

#include "platform/scene/task.h"

namespace Engine {

class Semaphore {
 public:
  explicit Semaphore(int32_t count) : free_(count) {}

  // Await it, and call Release when done. A task that is dropped while it waits takes no place.
  Task<> Wait();
  // The next waiter resumes inside this call.
  void Release();

 private:
  int32_t free_;
  std::deque<CompletionSource<>> waiting_;
};

}  // namespace Engine
