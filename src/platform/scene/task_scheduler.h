// The world's unfinished tasks, and those among them that wait for a frame. Internal to the scene.
#pragma once

#include <array>
#include <unordered_set>
#include <vector>

#include "platform/scene/waits.h"

namespace Engine {

class TaskScheduler {
 public:
  ~TaskScheduler() { StopAll(); }

  void Track(TaskState& task) { unfinished_.insert(&task); }
  void Forget(TaskState& task) { unfinished_.erase(&task); }
  // `wait` lives in the task's frame.
  void Wait(ResumePoint point, std::shared_ptr<TaskState> task, FrameWait& wait);
  // In the order in which they began to wait.
  void Resume(ResumePoint point);

  void StopOrphans();
  void StopAll();

  // A failed task may yet be awaited in this frame; after that its error is logged.
  void NoteFailure(std::weak_ptr<TaskState> task) { failed_.push_back(std::move(task)); }
  void ReportFailures();

 private:
  struct Waiting {
    std::shared_ptr<TaskState> task;
    FrameWait* wait;
  };

  size_t StopWhere(bool (*condition)(const TaskState& task));

  std::unordered_set<TaskState*> unfinished_;
  std::array<std::vector<Waiting>, 2> waiting_;
  std::vector<std::weak_ptr<TaskState>> failed_;
};

}  // namespace Engine
