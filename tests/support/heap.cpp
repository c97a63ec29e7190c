/*
 * Under a sanitizer the count comes from the sanitizer's own allocator, which takes the place of
 * malloc there.
 */
#include "tests/support/heap.h"

#include <malloc.h>
#include <sanitizer/allocator_interface.h>

namespace Testing {

int64_t HeapBytesInUse() {
#if __has_feature(address_sanitizer) || __has_feature(thread_sanitizer)
  return static_cast<int64_t>(__sanitizer_get_current_allocated_bytes());
#else
  return static_cast<int64_t>(mallinfo2().uordblks);
#endif
}

}  // namespace Testing
