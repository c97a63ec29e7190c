// The lists of colours, sprites and materials from which a widget picks its look by a number.
#pragma once

#include <algorithm>
#include <cstdint>

#include "platform/base/list.h"

namespace LumoKit::UI {

// The entry nearest to the index; null for a missing or empty list.
template <class T>
const T* NearestPreset(const Engine::List<T>& presets, int32_t index) {
  if (!presets || presets->empty()) return nullptr;
  return &(*presets)[std::min<size_t>(std::max(index, 0), presets->size() - 1)];
}

}  // namespace LumoKit::UI
