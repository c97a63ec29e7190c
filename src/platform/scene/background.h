// Work on other threads, a few at a time, for what would hold up a frame:
//
//   const auto picture = Background::Start([bytes = std::move(bytes)] { return Decode(bytes); });
//   co_await picture;
//   Show(picture->Result());
//
// The work may use only what it holds and what is safe on any thread. Work that nobody holds any more is skipped, or if
// it is under way its result is dropped; only the world's end waits for it.
#pragma once

#include <atomic>
#include <exception>
#include <functional>
#include <memory>
#include <optional>
#include <type_traits>

namespace Engine {

template <class T>
class BackgroundWork {
 public:
  bool IsDone() const { return done_; }
  bool HasSucceeded() const { return done_ && !error_; }
  // Once it is done. Raises the work's error.
  T& Result() {
    if (error_) std::rethrow_exception(error_);
    return *result_;
  }

 private:
  friend class Background;

  void Run(const auto& work) {
    try {
      result_ = work();
    } catch (...) {
      error_ = std::current_exception();
    }
    done_ = true;
  }

  std::optional<T> result_;
  std::exception_ptr error_;
  std::atomic<bool> done_ = false;
};

class Background {
 public:
  // `first` puts it before all that still waits its turn.
  template <class Work>
  static auto Start(Work work, bool first = false) {
    const auto started = std::make_shared<BackgroundWork<std::invoke_result_t<Work>>>();
    // The queue owns the work: whoever waits for the result may outlive what the work uses.
    auto run = [work = std::move(work), weak = std::weak_ptr(started)] {
      if (const auto wanted = weak.lock()) wanted->Run(work);
    };
    Enqueue(std::move(run), first);
    return started;
  }

 private:
  static void Enqueue(std::function<void()> step, bool first);
};

}  // namespace Engine
