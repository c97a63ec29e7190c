/*
 * Runs a counted series of steps on its own threads while a task waits for them. The workers draw
 * step numbers from a shared counter, IsOver polls them without blocking and refreshes the
 * overlay's text, and await_resume collects them once they have finished.
 */
#include "editor/remote/work_under_overlay.h"

#include <algorithm>
#include <chrono>

#include "platform/base/checked.h"
#include "platform/base/format.h"

namespace Match3Editor {

using namespace Engine;

WorkUnderOverlay::WorkUnderOverlay(std::string title, size_t count, std::function<void(size_t index)> step,
                                   int32_t workers)
    : FrameWait(ResumePoint::AfterUpdate), title_(std::move(title)), count_(count), step_(std::move(step)) {
  while (std::ssize(workers_) < workers) workers_.push_back(std::async(std::launch::async, [this] { Work(); }));
}

WorkUnderOverlay::WorkUnderOverlay(std::string title, std::function<void()> work)
    : WorkUnderOverlay(std::move(title), 1, [work = std::move(work)](size_t) { work(); }) {}

void WorkUnderOverlay::Work() {
  // A worker leaves at an error, or when no step is left.
  const ScopeExit end_all([this] { ended_ = true; });
  // Each draw is atomic, so no step runs twice. With 3 steps and one worker, the fourth draw gives
  // 3 and ends the loop. A step that throws is not counted in done_.
  for (size_t index = 0; !ended_ && (index = taken_++) < count_; ++done_) step_(index);
}

void WorkUnderOverlay::await_resume() {
  // get() raises again what a step threw.
  for (std::future<void>& worker : workers_) worker.get();
}

bool WorkUnderOverlay::IsOver() {
  const auto has_ended = [](auto& worker) {
    return worker.wait_for(std::chrono::seconds(0)) == std::future_status::ready;
  };
  if (std::ranges::all_of(workers_, has_ended)) return true;
  EditorHost::Current()->SetWaitingText(count_ > 1 ? Format("{0}: {1} of {2}", title_, done_.load(), count_) : title_);
  return false;
}

}  // namespace Match3Editor
