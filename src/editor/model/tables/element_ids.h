// The elements that both the edit state and the views treat specially.
#pragma once

#include <cstdint>

namespace Match3Editor {

// The two whose cells join up into paths.
inline constexpr int32_t kCarpetId = 77;
inline constexpr int32_t kPlantId = 89;

inline constexpr int32_t kMowerId = 80;

// These lie along their direction: the mower over two cells, the others over one more than their hit points.
constexpr bool HasDerivedSize(int32_t id) { return id == kMowerId || id == 31 || id == 52 || id == 990067; }

}  // namespace Match3Editor
