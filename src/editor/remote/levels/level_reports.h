// The managers' reports over all local levels. Each is a CSV file in the editor's root folder: UTF-8 with a byte order
// mark, in the order of the ids, and not escaped. A level that cannot be read gets a line with the error instead.
#pragma once

#include <cstdint>
#include <optional>

#include "platform/base/enum_names.h"
#include "platform/scene/task.h"

namespace Match3Editor {

enum class LevelReport {
  LogElements,
  LogAll,
  LogLevelNo2,
  LogLevelHasLight,
  LogLevelHasTarget101,
  LogLevelHasColorPot2,
  // These three look for a given element.
  LogLevelSpawnHasItemid,
  LogLevelBoardHasItemid,
  LogLevelHasItemid,
};
LUMO_ENUM_NAMES(LevelReport, LogElements, LogAll, LogLevelNo2, LogLevelHasLight, LogLevelHasTarget101,
                LogLevelHasColorPot2, LogLevelSpawnHasItemid, LogLevelBoardHasItemid, LogLevelHasItemid)

// Runs over several frames under the waiting overlay, and ends with a toast: the file's path, or what went wrong.
Engine::Task<> WriteLevelReport(LevelReport report, std::optional<int32_t> item_id = {});

}  // namespace Match3Editor
