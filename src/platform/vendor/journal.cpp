#include "platform/vendor/journal.h"

#include <mutex>

#include "platform/base/files.h"

namespace Engine {

void AppendToJournal(std::string_view path, std::string_view line) {
  constexpr int64_t kFullSize = 1 << 20;
  static std::mutex mutex;
  const std::lock_guard lock(mutex);
  if (Files::Exists(path) && Files::Size(path) >= kFullSize) Files::Move(path, std::string(path) + ".1");
  Files::Append(path, std::string(line) + "\n");
}

}  // namespace Engine
