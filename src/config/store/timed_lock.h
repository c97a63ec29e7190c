// The store's locks: the holder may take one again, and nobody waits for one for ever.
#pragma once

#include <chrono>
#include <mutex>
#include <string_view>

namespace gen::conf::conf_loader {

class TimedLock {
 public:
  static constexpr std::chrono::milliseconds kPatience{5000};

  // Throws a TimeoutError that names `what` when the lock is not had in time.
  [[nodiscard]] std::unique_lock<std::recursive_timed_mutex> Acquire(std::string_view what);

 private:
  std::recursive_timed_mutex mutex_;
};

}  // namespace gen::conf::conf_loader
