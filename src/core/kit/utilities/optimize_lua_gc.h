// Texts that scripts register once and afterwards pass by index. An index stays valid for good, also across a soft
// restart. Main thread only.
#pragma once

#include <cstdint>
#include <optional>
#include <string>

namespace Match3 {

class OptimizeLuaGC {
 public:
  // Indices count from 0. A text that is registered twice gets two.
  static int32_t CacheString(std::optional<std::string> text);
  // Nothing, and a debug line, for an index that was not handed out. The reference stays valid as the cache grows.
  static const std::optional<std::string>& GetString(int32_t index);
};

}  // namespace Match3
