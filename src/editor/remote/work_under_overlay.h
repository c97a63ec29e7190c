// Long work on other threads, under the waiting overlay, which shows how far it has come:
//
//   co_await WorkUnderOverlay("Reading levels", files.size(), [&](size_t i) { levels[i] = Read(files[i]); });
//
// One worker takes the steps in order. An error ends them and is raised in the task. They may use the task's locals: a
// task that is dropped waits for the steps under way, and skips the rest.
#pragma once

#include <atomic>
#include <cstddef>
#include <functional>
#include <future>
#include <string>
#include <vector>

#include "editor/remote/feedback.h"
#include "platform/scene/waits.h"

namespace Match3Editor {

class [[nodiscard]] WorkUnderOverlay final : public Engine::FrameWait {
 public:
  WorkUnderOverlay(std::string title, size_t count, std::function<void(size_t index)> step, int32_t workers = 1);
  WorkUnderOverlay(std::string title, std::function<void()> work);
  ~WorkUnderOverlay() override { ended_ = true; }

  bool IsOver() override;
  void await_resume();

 private:
  void Work();

  const WaitingHold hold_;
  const std::string title_;
  const size_t count_;
  const std::function<void(size_t index)> step_;
  std::atomic<size_t> taken_ = 0;
  std::atomic<size_t> done_ = 0;
  std::atomic<bool> ended_ = false;
  std::vector<std::future<void>> workers_;  // Last, so that the threads have ended before what they use goes.
};

}  // namespace Match3Editor
