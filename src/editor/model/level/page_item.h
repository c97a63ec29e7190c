// One screen of the board, in both of the forms that level_meta.h describes.
#pragma once

#include <cstdint>
#include <string>

#include "editor/model/level/grid.h"
#include "editor/model/level/item_property.h"
#include "editor/model/level/level_config.h"
#include "editor/model/tables/le_global.h"
#include "platform/base/checked.h"
#include "platform/base/ordered_map.h"

namespace Match3Editor {

struct PageItem {
  PageItem(int32_t page_index, bool is_order_level)
      : size(is_order_level ? IntArray{LEGlobal::ORDER_GRID_WIDTH, LEGlobal::ORDER_GRID_HEIGHT}
                            : IntArray{LEGlobal::GRID_WIDTH, LEGlobal::GRID_HEIGHT}),
        index(page_index) {}

  int32_t Columns() const { return Engine::At(size, 0); }
  int32_t Rows() const { return Engine::At(size, 1); }

  // Empties the persisted form.
  void ResetLayerOther() {
    targets.clear();
    otherData.clear();
    layerData.clear();
  }

  IntArray size;  // [columns, rows].
  int32_t index;

  // 0 is an empty cell, -1 a removed one, and anything above a position in the level's `items`, counted from 1.
  Engine::OrderedMap<std::string, Grid<int32_t>> layerData;
  // The markers, as [x + 1, y + 1, value]: a spawn point's spawn, a portal's group, else 1.
  Engine::OrderedMap<std::string, PairList> otherData;
  PairList targets;

  // An element that covers several cells stands in the top left one, and the others are empty.
  Engine::OrderedMap<std::string, Grid<ItemPtr>> layerDataRuntime;
};

}  // namespace Match3Editor
