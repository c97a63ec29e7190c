#include "platform/vendor/journal.h"

#include <mutex>

#include <unistd.h>

#include "platform/base/files.h"
#include "platform/base/format.h"

namespace Engine {

void AppendToJournal(std::string_view path, std::string_view line) {
  constexpr int64_t kFullSize = 1 << 20;
  static std::mutex mutex;
  const std::lock_guard lock(mutex);
  const std::string journal(path);
  const bool is_usable = access(journal.c_str(), W_OK) == 0 && Files::Size(journal) < kFullSize;
  if (!is_usable && Files::Exists(journal)) Files::Move(journal, journal + ".1");
  Files::Append(journal, Format("{0}\n", line), /*owner_only=*/true);
}

}  // namespace Engine
