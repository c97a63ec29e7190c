// The bodies of the editing notifications and commands. They hold their records by shared_ptr, so a handler may keep
// one beyond an undo that replaces the level.
#pragma once

#include <cstdint>
#include <string>
#include <utility>

#include "editor/model/level/level_meta.h"

namespace Match3Editor {

struct PaintArgs {
  int32_t X = 0;
  int32_t Y = 0;
  int32_t PageIndex = 0;
};

struct UpdateElementArgs {
  int32_t X = 0;
  int32_t Y = 0;
  std::string Layer;
  int32_t ElementId = 0;
  ItemPtr Property;  // May be null.
  int32_t PageIndex = 0;
};

struct PageInfo {
  int32_t index = 0;
  LevelPtr data;
};

using IntPair = std::pair<int32_t, int32_t>;
// A layer's name and a state of it.
using LayerSwitch = std::pair<std::string, bool>;
// By layer; null where the cell was empty.
using CopiedCell = Engine::OrderedMap<std::string, ItemPtr>;

}  // namespace Match3Editor
