// Files that grow by a line at a time and must not fill the disk. They tell of the player, so only their owner may read
// them.
#pragma once

#include <string_view>

namespace Engine {

// A journal that has reached a megabyte, or that belongs to somebody else, is first renamed to its path plus ".1",
// replacing the one before. Safe on any thread. Raises IoError.
void AppendToJournal(std::string_view path, std::string_view line);

}  // namespace Engine
