// A shared pointer that one thread may replace while others read it.
//
// Every replacement of any such pointer advances one process-wide revision. A reader that notes the revision before it
// follows a chain of these pointers may go on using what it found, without any lock, for as long as the revision
// stands.
#pragma once

#include <atomic>
#include <cstdint>
#include <memory>
#include <mutex>

namespace gen::conf::conf_loader {

inline constinit std::atomic<uint64_t> published_revision = 1;

template <class T>
class Published {
 public:
  std::shared_ptr<T> Load() const {
    const std::lock_guard lock(mutex_);
    return value_;
  }

  void Store(std::shared_ptr<T> value) {
    const std::lock_guard lock(mutex_);
    Swap(value);
  }

  // Replaces the value by `change(value)` and returns that. `change` runs unlocked, and again if it was overtaken.
  template <class Change>
  std::shared_ptr<T> Update(Change change) {
    for (;;) {
      const std::shared_ptr<T> before = Load();
      const std::shared_ptr<T> after = change(before);
      std::shared_ptr<T> value = after;
      const std::lock_guard lock(mutex_);
      if (value_ != before) continue;
      Swap(value);
      return after;
    }
  }

 private:
  // The revision moves under the lock: whoever has seen the new value must not trust an older note of another.
  void Swap(std::shared_ptr<T>& value) {
    value_.swap(value);
    ++published_revision;
  }

  mutable std::mutex mutex_;  // Held for the copy of a pointer, never longer.
  std::shared_ptr<T> value_;
};

}  // namespace gen::conf::conf_loader
