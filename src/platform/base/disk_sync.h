// For files that were written without waiting for the disk, once something is about to rely on them.
#pragma once

#include <string_view>

namespace Engine {

// Waits until the disk has this file's bytes, or this folder's names. Raises IoError. Safe on any thread.
void SyncToDisk(std::string_view path);

}  // namespace Engine
