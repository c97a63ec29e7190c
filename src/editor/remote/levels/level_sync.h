// Bringing the local levels into step with the server's list.
#pragma once

#include <cstdint>
#include <vector>

#include "editor/model/state/level_records.h"

namespace Match3Editor {

// The levels of a pulled list that differ from the local ones, in the list's order.
struct ListDifference {
  std::vector<int32_t> conflicts;  // Changed here, whether or not the server has a newer version.
  std::vector<int32_t> new_levels;
  std::vector<int32_t> updates;
};

// Stores the entries in the LevelRepo. A level that is in step takes the server's author and time.
ListDifference ReconcileLevelList(const std::vector<RemoteLevelInfo>& pull_list);

// Writes fetched levels over the local ones, which thereby lose their changes. When a file cannot be written, the
// versions of those before it are stored all the same, and the error is passed on.
void StoreFetchedLevels(const std::vector<RemoteLevelInfo>& levels);

}  // namespace Match3Editor
