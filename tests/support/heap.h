#pragma once

#include <cstdint>

namespace Testing {

// What the whole process has allocated and not freed.
int64_t HeapBytesInUse();

}  // namespace Testing
