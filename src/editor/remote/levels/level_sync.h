// Bringing the local levels into step with the server's list.
#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "editor/model/state/level_records.h"
#include "platform/base/bytes.h"
#include "platform/scene/task.h"

namespace Match3Editor {

// The levels of a pulled list that differ from the local ones, in the list's order.
struct ListDifference {
  std::vector<int32_t> conflicts;  // Changed here, whether or not the server has a newer version.
  std::vector<int32_t> new_levels;
  std::vector<int32_t> updates;
};

// Stores the entries in the LevelRepo. A level that is in step takes the server's author and time.
ListDifference ReconcileLevelList(const std::vector<RemoteLevelInfo>& pull_list);

// A level of a set, as its file in place of `data`: thousands of them take many times the memory as models.
struct FetchedLevel : RemoteLevelInfo {
  std::shared_ptr<const Engine::Bytes> file;
};

// Writes fetched levels over the local ones, which thereby lose their changes, under the waiting overlay. A version is
// recorded once the disk has its file. A file that cannot be written ends it with a toast; those before it are kept.
Engine::Task<> StoreFetchedLevels(std::vector<FetchedLevel> levels);

}  // namespace Match3Editor
