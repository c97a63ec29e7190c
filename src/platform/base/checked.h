// Access that raises a typed error where the plain form would be undefined behaviour, and clean-up at scope's end.
#pragma once

#include <concepts>
#include <cstddef>
#include <cstdint>
#include <string>
#include <string_view>
#include <utility>

#include "platform/base/errors.h"

namespace Engine {

[[noreturn]] void ThrowOutOfRange(int64_t index, size_t size);
[[noreturn]] void ThrowNullReference(std::string_view what);

// Raises OutOfRangeError unless 0 <= index < size.
template <std::integral Index>
constexpr size_t CheckIndex(Index index, size_t size) {
  if (std::cmp_less(index, 0) || std::cmp_greater_equal(index, size)) {
    ThrowOutOfRange(static_cast<int64_t>(index), size);
  }
  return static_cast<size_t>(index);
}

template <class Container, std::integral Index>
constexpr decltype(auto) At(Container&& container, Index index) {
  return container[CheckIndex(index, std::size(container))];
}

// Follows a pointer or an optional; raises NullReferenceError, naming `what`, when it is empty.
template <class Nullable>
constexpr decltype(auto) Deref(Nullable&& nullable, std::string_view what = "the value") {
  if (!nullable) ThrowNullReference(what);
  return *std::forward<Nullable>(nullable);
}

// Runs an action, which must not raise, however the scope is left.
template <class Action>
class [[nodiscard]] ScopeExit {
 public:
  ScopeExit(Action action) : action_(std::move(action)) {}
  ScopeExit(const ScopeExit&) = delete;
  ScopeExit& operator=(const ScopeExit&) = delete;
  ~ScopeExit() {
    if (armed_) action_();
  }

  void Dismiss() { armed_ = false; }

 private:
  Action action_;
  bool armed_ = true;
};

}  // namespace Engine
