// What a task can wait for, besides another task:
//
//   co_await NextFrame();
//   co_await Seconds(0.5f);
//   co_await Until([this] { return loaded_; });
//   co_await request;   // any shared_ptr to something with IsDone()
#pragma once

#include <functional>

#include "platform/base/checked.h"
#include "platform/scene/task.h"

namespace Engine {

enum class ResumePoint { AfterUpdate, EndOfFrame };

// A wait that the frame loop asks once in each frame, at its resume point.
class FrameWait {
 public:
  virtual ~FrameWait() = default;

  bool await_ready() const { return false; }
  template <class Promise>
  void await_suspend(std::coroutine_handle<Promise> frame) {
    Schedule(frame.promise().State());
  }
  void await_resume() const {}

  virtual bool IsOver() { return true; }

 protected:
  explicit FrameWait(ResumePoint point) : point_(point) {}

 private:
  void Schedule(std::shared_ptr<TaskState> task);

  ResumePoint point_;
};

// Resumes after Update, `count` frames from now.
class Frames : public FrameWait {
 public:
  explicit Frames(int32_t count);
  bool IsOver() override;

 private:
  int64_t due_;
};

inline Frames NextFrame() { return Frames(1); }

// Scaled time; never resumes in the same frame.
class Seconds final : public Frames {
 public:
  explicit Seconds(float seconds);
  bool IsOver() override;

 private:
  double due_;
};

// The same, whatever the time scale.
class RealSeconds final : public Frames {
 public:
  explicit RealSeconds(float seconds);
  bool IsOver() override;

 private:
  double due_;
};

// After this frame has been drawn.
struct EndOfFrame final : FrameWait {
  EndOfFrame() : FrameWait(ResumePoint::EndOfFrame) {}
};

// Asks at once, and then once in each frame. The condition's error is raised in the task.
class Until final : public FrameWait {
 public:
  explicit Until(std::function<bool()> condition)
      : FrameWait(ResumePoint::AfterUpdate), condition_(std::move(condition)) {}

  bool await_ready() { return IsOver(); }
  void await_resume() const;
  bool IsOver() override;

 private:
  std::function<bool()> condition_;
  std::exception_ptr error_;
};

}  // namespace Engine

// Global, so that it is found from every namespace whatever namespace T is in.
template <class T>
  requires requires(T& work) { work.IsDone(); }
Engine::Until operator co_await(std::shared_ptr<T> work) {
  Engine::Deref(work, "the awaited work");
  return Engine::Until([work = std::move(work)] { return work->IsDone(); });
}
