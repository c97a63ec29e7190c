// What a level's pages hold, taken for one redraw. The records are the model's own.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "editor/model/level/level_meta.h"

namespace Match3Editor {

struct GridSyncDataItem {
  Engine::OrderedMap<std::string, Grid<ItemPtr>> Matrix;
  int32_t Width = 0;
  int32_t Height = 0;
};

struct GridSyncData {
  static GridSyncData FromLevelMeta(const LevelMeta& meta) {
    GridSyncData data;
    for (const auto& page : meta.pages) data.Pages.push_back({page->layerDataRuntime, page->Columns(), page->Rows()});
    return data;
  }

  std::vector<GridSyncDataItem> Pages;
};

}  // namespace Match3Editor
