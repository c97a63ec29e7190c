/*
 * Queues waiting tasks by resume point, asks each queued wait once per Resume whether it is over,
 * and stops tasks that are orphaned or still running when everything ends.
 */
#include "platform/scene/task_scheduler.h"

namespace Engine {

void TaskScheduler::Wait(ResumePoint point, std::shared_ptr<TaskState> task, FrameWait& wait) {
  waiting_[static_cast<size_t>(point)].push_back({std::move(task), &wait});
}

void TaskScheduler::Resume(ResumePoint point) {
  std::vector<Waiting>& waiting = waiting_[static_cast<size_t>(point)];
  for (size_t i = 0, count = waiting.size(); i < count; ++i) {
    // A copy, because a resumed task that waits again appends to this vector and may move its
    // entries. `count` leaves such newcomers for the next call.
    const auto [task, wait] = waiting[i];
    if (task->IsOrphan()) task->Stop();
    // A task that is no longer running skips the question, as `wait` points into its frame.
    if (task->Status() == TaskStatus::Running && !task->Ask([wait] { return wait->IsOver(); })) continue;
    waiting[i].task = nullptr;
    task->Resume();
  }
  std::erase_if(waiting, [](const Waiting& entry) { return !entry.task; });
}

size_t TaskScheduler::StopWhere(bool (*condition)(const TaskState& task)) {
  std::vector<std::shared_ptr<TaskState>> doomed;
  for (TaskState* task : unfinished_) {
    // Gathered first and held by shared_ptr, so that stopping one task may change unfinished_
    // without upsetting this walk.
    if (task->Status() == TaskStatus::Running && condition(*task)) doomed.push_back(task->shared_from_this());
  }
  for (const auto& task : doomed) task->Stop();
  return doomed.size();
}

void TaskScheduler::StopOrphans() {
  StopWhere([](const TaskState& task) { return task.IsOrphan(); });
}

void TaskScheduler::StopAll() {
  // A task's clean-up may start another.
  while (StopWhere([](const TaskState&) { return true; }) > 0) continue;
  for (auto& waiting : waiting_) waiting.clear();
  ReportFailures();
}

void TaskScheduler::ReportFailures() {
  for (const auto& failed : std::exchange(failed_, {})) {
    if (const auto task = failed.lock()) task->ReportIfUnobserved();
  }
}

}  // namespace Engine
