#include "editor/remote/levels/level_sync.h"

#include <unordered_set>

#include "editor/model/level/level_repository.h"
#include "editor/model/state/level_data_proxy.h"
#include "editor/remote/feedback.h"
#include "editor/remote/levels/level_repo.h"
#include "platform/base/log.h"
#include "platform/base/text.h"

namespace Match3Editor {

using namespace Engine;

ListDifference ReconcileLevelList(const std::vector<RemoteLevelInfo>& pull_list) {
  const auto proxy = LevelDataProxy::Get();
  const std::unordered_set<int32_t> local_ids(proxy->LocalLevelIds().begin(), proxy->LocalLevelIds().end());
  ListDifference difference;
  for (const RemoteLevelInfo& entry : pull_list) {
    LevelRepo::SetRemoteVersion(entry);
    LocalLevelInfo* local = proxy->LocalLevelVersion.TryGet(entry.id);
    if (!local_ids.contains(entry.id)) {
      difference.new_levels.push_back(entry.id);
    } else if (proxy->CheckLocalChanged(entry.id)) {
      difference.conflicts.push_back(entry.id);
    } else if (entry.version > (local ? local->version : -1)) {
      difference.updates.push_back(entry.id);
    } else if (local) {
      local->author = entry.author;
      local->saveTime = entry.saveTime;
    }
  }
  return difference;
}

void StoreFetchedLevels(const std::vector<RemoteLevelInfo>& levels) {
  constexpr size_t kMostNamed = 5;
  const auto proxy = LevelDataProxy::Get();
  const auto record = [&] {
    Log::Info("OnLevelSetUpdate/> save local level versions");
    proxy->SaveLocalVersion();
    Log::Info("OnLevelSetUpdate/> load local level ids");
    proxy->LoadLocalLevelIds();
  };

  proxy->ExpectFetched(levels);
  std::vector<int32_t> ids;
  try {
    for (const RemoteLevelInfo& level : levels) {
      LevelRepository::SaveBinary(level.id, level.data);
      proxy->SetLocalVersion(level.id, level.version, level.saveTime);
      proxy->OnFileReplaced(level.id);
      ids.push_back(level.id);
    }
  } catch (const Error&) {
    CatchAndLog(record);
    throw;
  }
  Toast(ids.size() <= kMostNamed ? "Update level " + Text::Join(",", ids) + "."
                                 : Format("Update {0} levels.", ids.size()));
  record();
}

}  // namespace Match3Editor
