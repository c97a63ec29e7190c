#include "editor/remote/levels/level_sync.h"

#include <span>
#include <unordered_set>

#include "editor/model/le_path_utility.h"
#include "editor/model/state/level_data_proxy.h"
#include "editor/remote/feedback.h"
#include "editor/remote/levels/level_repo.h"
#include "editor/remote/work_under_overlay.h"
#include "platform/base/files.h"
#include "platform/base/log.h"
#include "platform/base/text.h"

namespace Match3Editor {

using namespace Engine;

namespace {

// Lists in `written` the levels up to the first that fails, whose error is the result, and ends once the disk has them.
// It fails itself when that is not sure.
Task<std::exception_ptr> WriteFiles(const std::vector<FetchedLevel>& levels, std::vector<int32_t>& written) {
  // Waiting for the whole disk also waits for what other programs write, which pays only for many files.
  constexpr size_t kMostWaitedForSingly = 32;
  const bool singly = levels.size() <= kMostWaitedForSingly;
  std::exception_ptr error;
  try {
    co_await WorkUnderOverlay("Storing levels", levels.size(), [&](size_t index) {
      const FetchedLevel& level = levels[index];
      Files::Write(LEPathUtility::GetBinaryLevelPath(level.id), *level.file, {.durable = singly});
      written.push_back(level.id);
    });
  } catch (const Error&) {
    error = std::current_exception();
  }
  if (!singly)
    co_await WorkUnderOverlay("Waiting for the disk", [] { Files::SyncWholeDisk(LEPathUtility::GetLevelRootPath()); });
  co_return error;
}

}  // namespace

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

Task<> StoreFetchedLevels(std::vector<FetchedLevel> levels) {
  constexpr size_t kMostNamed = 5;
  const auto proxy = LevelDataProxy::Get();
  std::vector<int32_t> written;
  try {
    // What another editor has saved or fetched meanwhile stays, and so do the marks of what it saves from here on.
    const auto kept = proxy->TakeChangedElsewhere();
    std::erase_if(levels, [&](const FetchedLevel& level) { return kept.contains(level.id); });
    proxy->ExpectFetched({levels.begin(), levels.end()});
    const std::exception_ptr error = co_await WriteFiles(levels, written);
    Log::Info("OnLevelSetUpdate/> save local level versions");
    const auto changed_since = proxy->TakeChangedElsewhere();
    for (const RemoteLevelInfo& level : std::span(levels).first(written.size())) {
      if (changed_since.contains(level.id) && proxy->CheckLocalChanged(level.id)) continue;
      proxy->SetLocalVersion(level.id, level.version, level.saveTime);
    }
    proxy->SaveLocalVersion();
    if (error) std::rethrow_exception(error);
    const bool named = !written.empty() && written.size() <= kMostNamed;
    Toast(named ? "Update level " + Text::Join(",", written) + "." : Format("Update {0} levels.", written.size()));
  } catch (const Error& error) {
    Log::Exception(std::current_exception());
    ErrorToast("Not all levels could be stored: " + error.Message());
  }
  for (const int32_t id : written) proxy->OnFileReplaced(id);
  Log::Info("OnLevelSetUpdate/> load local level ids");
  proxy->LoadLocalLevelIds();
}

}  // namespace Match3Editor
