// The rows of the level list: one for each local level file, merged from the server's last known list and the local
// versions. Lookups take logarithmic time at most, and find the first of equal ids. Main thread only.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "editor/model/state/level_records.h"

namespace Match3Editor {

struct LocalLevelListingVO {
  int32_t Id = 0;
  std::string Author;
  std::string Comment;
  int32_t Timestamp = 0;
  LevelItemStatus Status = LevelItemStatus::NO_CHANGE;
};

// A pointer to a row lasts until the next merge, and one to a server entry until the next is added.
class LevelRepo {
 public:
  // By ascending id.
  static const std::vector<LocalLevelListingVO>& LocalVersionList();
  static int32_t Count();
  static LocalLevelListingVO* Find(int32_t id);
  // -1 without a row.
  static int32_t IndexOf(int32_t id);
  // The ids of the rows from `begin_id` through `ended_id`; a copy, for tools whose work changes the rows.
  static std::vector<int32_t> Range(int32_t begin_id = INT32_MIN, int32_t ended_id = INT32_MAX);

  static RemoteLevelInfo* FindRemoteVersion(int32_t id);
  static void SetRemoteVersion(RemoteLevelInfo data);

  // Rebuilds all rows. A newer version on the server outweighs a local edit; a file without a version entry shows as
  // changed here.
  static void MergeRemoteLevelList();
  // These update one row and give it, or null when there is none.
  static LocalLevelListingVO* MarkEdited(int32_t id);
  // After a pull or a push. The server entry keeps its version if that is newer.
  static LocalLevelListingVO* SyncRemote(const RemoteLevelInfo& data);
  // Changes nothing for a level that the server's list lacks.
  static void SyncComment(const RemoteLevelInfo& data);
};

}  // namespace Match3Editor
