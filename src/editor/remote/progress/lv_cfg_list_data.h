// The step-progress tool's store: each level's curves, and which version of them is here and on the server. Only the
// local versions are written to disk. Curves that were pulled or imported last until the tool is closed.
#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "editor/model/state/level_records.h"
#include "editor/remote/progress/step_progress.h"

namespace Match3Editor {

struct VersionData {
  uint32_t version = 0;
  std::string author;
  int32_t time = 0;
  std::string comment;
  int32_t localEditAt = 0;  // The editor's time stamp of the last local change; 0 or less when there is none.
};

// A file of curves, by name and place.
struct CfgDataItem {
  std::string Name;
  std::string Path;
};

class LvCfgListData : public std::enable_shared_from_this<LvCfgListData> {
 public:
  struct ItemStatus {
    LevelItemStatus status = LevelItemStatus::NO_CHANGE;
    VersionData shown;  // The server's when that is newer, else the local one.
  };

  static LvCfgListData& Instance();
  static void ClearInstance();

  // Starts afresh from the files, and from then on takes what an import delivers.
  void Init();
  // Reads the versions and the curve files, and has the list rebuilt.
  void LoadAllData();
  // A failure is a toast and no error: what is in memory is right all the same.
  void SaveLocalVersion() const;

  // Null for a level without curves.
  StepProgressPtr GetData(const std::string& lv) const { return m_DataMap.GetOr(lv); }
  std::optional<Engine::Bytes> GetLevelDataBytes(const std::string& lv) const;
  void UpdateData(const std::string& lv, StepProgressPtr data, bool update_view);
  bool IsDifferent(const std::string& lv, const StepProgressData& data) const;
  // Whether the server has been heard about this level since the start, so that it has no curves that are unknown here.
  bool IsPulled(const std::string& lv) const;
  void NoteListPulled() { list_pulled_ = true; }

  // The levels of the tool's list, in the order in which they became known.
  const std::vector<std::string>& LocalVersionKeys() const { return localVersionKeys; }
  // Null for a level that is not in the list.
  const VersionData* GetLocalVersionData(const std::string& lv) const { return local_versionMap.TryGet(lv); }
  uint32_t GetVersion(const std::string& lv) const { return local_versionMap.GetOr(lv).version; }
  // The level must be in the list.
  ItemStatus GetItemStatus(const std::string& lv) const;
  std::vector<std::string> GetChangedLevelIds() const;

  void UpdateLocalVersion(const std::string& lv, VersionData version);
  void UpdateRemoteVersion(const std::string& lv, VersionData version) { remote_versionMap[lv] = std::move(version); }
  // For the start. An import's change mark is stored, but not its curves. Left standing, such a mark would keep the
  // server's curves away, and have an old curve file pushed in the import's place. Gives the levels that had one; those
  // that were never pushed leave the list.
  std::vector<std::string> ForgetLostImports();
  void UpdateEditAt(const std::string& lv);
  void UpdateByPush(const std::string& lv, uint32_t version, std::string comment);

 private:
  void LoadLocalVersion();
  void LoadLocalData();
  void OnConfigListUpdated(const CurvesByLevel& imported);

  CurvesByLevel m_DataMap;
  Engine::OrderedMap<std::string, VersionData> local_versionMap;
  Engine::OrderedMap<std::string, VersionData> remote_versionMap;
  std::vector<std::string> localVersionKeys;
  bool list_pulled_ = false;
};

}  // namespace Match3Editor
