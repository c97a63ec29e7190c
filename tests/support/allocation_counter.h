// Counts the heap allocations that this thread makes from now on: those of `new`, and those of C code such as Lua.
#pragma once

#include <cstdint>

namespace Testing {

class AllocationCounter {
 public:
  AllocationCounter();

  int64_t Count() const;
  int64_t Bytes() const;

 private:
  int64_t count_before_;
  int64_t bytes_before_;
};

}  // namespace Testing
