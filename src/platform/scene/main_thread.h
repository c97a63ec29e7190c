// The way back to the main thread. Make one there, hand copies to any thread, and post from them.
#pragma once

#include <functional>
#include <memory>

namespace Engine {

class MainThread {
 public:
  // Main thread only.
  MainThread();

  // Runs `call` early in the next frame, in the order of posting; never, once the world has ended.
  void Post(std::function<void()> call) const;

  // For the frame loop.
  static void RunPosted();

 private:
  struct Queue;
  struct Owner;

  std::shared_ptr<Queue> queue_;
};

}  // namespace Engine
