#include "tests/support/allocation_counter.h"

#include <cstddef>

namespace {

thread_local int64_t allocations = 0;
thread_local int64_t allocated_bytes = 0;

void Note(size_t size) {
  ++allocations;
  allocated_bytes += static_cast<int64_t>(size);
}

}  // namespace

extern "C" {
#if __has_feature(address_sanitizer) || __has_feature(thread_sanitizer)

// The sanitizer owns the allocator, and calls this for every block.
void __sanitizer_malloc_hook(const volatile void*, size_t size) { Note(size); }

#else

// Functions of the program take the place of the C library's, which stay reachable under their inner names.
void* __libc_malloc(size_t size);
void* __libc_calloc(size_t count, size_t size);
void* __libc_realloc(void* block, size_t size);
void* __libc_memalign(size_t alignment, size_t size);

void* malloc(size_t size) {
  Note(size);
  return __libc_malloc(size);
}

void* calloc(size_t count, size_t size) {
  Note(count * size);
  return __libc_calloc(count, size);
}

void* realloc(void* block, size_t size) {
  if (size > 0) Note(size);
  return __libc_realloc(block, size);
}

void* aligned_alloc(size_t alignment, size_t size) {
  Note(size);
  return __libc_memalign(alignment, size);
}

#endif
}

namespace Testing {

AllocationCounter::AllocationCounter() : count_before_(allocations), bytes_before_(allocated_bytes) {}

int64_t AllocationCounter::Count() const { return allocations - count_before_; }
int64_t AllocationCounter::Bytes() const { return allocated_bytes - bytes_before_; }

}  // namespace Testing
