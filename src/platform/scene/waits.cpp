/*
 * Decides when a suspended task may go on: Schedule queues the wait, and the scheduler then asks
 * IsOver at its resume point.
 */
#include "platform/scene/waits.h"

#include "platform/scene/task_scheduler.h"
#include "platform/scene/time.h"

namespace Engine {
namespace {

// Frame lengths are floats, so ten frames of 0.1 s may add up to a little less than a second.
constexpr double kRounding = 1e-6;

}  // namespace

void FrameWait::Schedule(std::shared_ptr<TaskState> task) {
  TaskScheduler& scheduler = World::Get<TaskScheduler>();
  if (task->Park()) scheduler.Wait(point_, std::move(task), *this);
}

// Added in 64 bits, so a large count cannot overflow. In frame 5, a count of 1 is due in frame 6.
Frames::Frames(int32_t count) : FrameWait(ResumePoint::AfterUpdate), due_(int64_t{Time::FrameCount()} + count) {}
bool Frames::IsOver() { return Time::FrameCount() >= due_; }

Seconds::Seconds(float seconds) : Frames(1), due_(Time::NowAsDouble() + seconds - kRounding) {}
// The frame test holds even 0 seconds until the next frame. The negated comparison lets a NaN end
// the wait, where `>=` would wait forever.
bool Seconds::IsOver() { return Frames::IsOver() && !(Time::NowAsDouble() < due_); }

RealSeconds::RealSeconds(float seconds) : Frames(1), due_(Time::UnscaledTimeAsDouble() + seconds - kRounding) {}
bool RealSeconds::IsOver() { return Frames::IsOver() && !(Time::UnscaledTimeAsDouble() < due_); }

bool Until::IsOver() {
  try {
    return condition_();
  } catch (...) {
    // Kept for await_resume, so that the error surfaces at the task's co_await and not in the code
    // that asks.
    error_ = std::current_exception();
    return true;
  }
}

void Until::await_resume() const {
  if (error_) std::rethrow_exception(error_);
}

}  // namespace Engine
