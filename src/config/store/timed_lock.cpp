/*
 * Waits for the mutex for at most kPatience and returns a lock that owns it, so the mutex is
 * released when the caller's object dies.
 */
#include "config/store/timed_lock.h"

#include "platform/base/errors.h"
#include "platform/base/format.h"

namespace gen::conf::conf_loader {

std::unique_lock<std::recursive_timed_mutex> TimedLock::Acquire(std::string_view what) {
  std::unique_lock lock(mutex_, kPatience);
  if (!lock)
    throw Engine::TimeoutError(Engine::Format("The lock of {0} was not had in {1} ms", what, kPatience.count()));
  return lock;
}

}  // namespace gen::conf::conf_loader
