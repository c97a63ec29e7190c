/*
 * Joins the local levels with what is known of the server's versions into one list of rows. Both
 * the rows and the remote entries live in the World's RepoState. MergeRemoteLevelList rebuilds all
 * rows in the order of their ids, which the binary search in Find relies on. SetRemoteVersion
 * changes no row, so a merge has to follow it, while MarkEdited, SyncRemote and SyncComment update
 * a single row in place.
 */
#include "editor/remote/levels/level_repo.h"

#include <algorithm>

#include "editor/model/state/level_data_proxy.h"
#include "editor/model/time_stamps.h"
#include "platform/scene/world.h"

namespace Match3Editor {

using namespace Engine;
using enum LevelItemStatus;

namespace {

struct RepoState {
  OrderedMap<int32_t, RemoteLevelInfo> remote;
  std::vector<LocalLevelListingVO> rows;
};

RepoState& State() { return World::Get<RepoState>(); }

LocalLevelListingVO RowOf(int32_t id, const LevelDataProxy& proxy, const RemoteLevelInfo* remote) {
  const LocalLevelInfo local = proxy.GetLevelLocalVersion(id);
  const bool edited = proxy.CheckLocalChanged(id);
  if (!remote)
    return {id, local.author.value_or(""), "", local.saveTime, edited || local.version < 0 ? NEW : NO_CHANGE};
  // An edited level whose localEditAt is 0 does not count as behind: it gets LOCAL_NEWWER,
  // whatever version the server has.
  const bool unknown = edited && local.localEditAt == 0;
  const bool behind = remote->version > local.NewestKnown() && !unknown;
  // Being behind outranks being edited. With a NewestKnown() of 4 and a known time of edit, a
  // remote version 5 gives REMOTE_NEWWER, and a remote version 4 gives LOCAL_NEWWER.
  const LevelItemStatus status = behind ? REMOTE_NEWWER : edited ? LOCAL_NEWWER : NO_CHANGE;
  return {id, remote->author.value_or(""), remote->comment.value_or(""), remote->saveTime, status};
}

}  // namespace

const std::vector<LocalLevelListingVO>& LevelRepo::LocalVersionList() { return State().rows; }

int32_t LevelRepo::Count() { return static_cast<int32_t>(State().rows.size()); }

LocalLevelListingVO* LevelRepo::Find(int32_t id) {
  auto& rows = State().rows;
  const auto row = std::ranges::lower_bound(rows, id, {}, &LocalLevelListingVO::Id);
  return row != rows.end() && row->Id == id ? &*row : nullptr;
}

int32_t LevelRepo::IndexOf(int32_t id) {
  const LocalLevelListingVO* row = Find(id);
  // The rows lie side by side in a vector, so the distance from the first one is the index.
  return row ? static_cast<int32_t>(row - State().rows.data()) : -1;
}

std::vector<int32_t> LevelRepo::Range(int32_t begin_id, int32_t ended_id) {
  std::vector<int32_t> ids;
  for (const LocalLevelListingVO& row : State().rows) {
    if (row.Id >= begin_id && row.Id <= ended_id) ids.push_back(row.Id);
  }
  return ids;
}

RemoteLevelInfo* LevelRepo::FindRemoteVersion(int32_t id) { return State().remote.TryGet(id); }

void LevelRepo::SetRemoteVersion(RemoteLevelInfo data) {
  const int32_t id = data.id;
  State().remote.insert_or_assign(id, std::move(data));
}

void LevelRepo::MergeRemoteLevelList() {
  const auto proxy = LevelDataProxy::Get();
  std::vector<int32_t> ids = proxy->LocalLevelIds();
  std::ranges::stable_sort(ids);
  RepoState& state = State();
  // Pointers that Find returned before are invalid from here on, and a time that MarkEdited set is
  // replaced by the proxy's saveTime.
  state.rows.clear();
  state.rows.reserve(ids.size());
  for (const int32_t id : ids) state.rows.push_back(RowOf(id, *proxy, state.remote.TryGet(id)));
}

LocalLevelListingVO* LevelRepo::MarkEdited(int32_t id) {
  LocalLevelListingVO* row = Find(id);
  if (!row) return nullptr;
  row->Status = FindRemoteVersion(id) ? LOCAL_NEWWER : NEW;
  row->Timestamp = TimeStamps::GetUnixTime();
  return row;
}

LocalLevelListingVO* LevelRepo::SyncRemote(const RemoteLevelInfo& data) {
  RemoteLevelInfo entry = data;
  if (const RemoteLevelInfo* listed = FindRemoteVersion(data.id)) {
    // Older data must not lower the listed version: with 7 listed and 6 arriving, 7 stays, while
    // the other fields come from the arriving data.
    entry.version = std::max(listed->version, data.version);
  }
  SetRemoteVersion(std::move(entry));
  LocalLevelListingVO* row = Find(data.id);
  if (!row) return nullptr;
  // The level may still hold local changes, so the row does not simply become NO_CHANGE.
  const bool edited = LevelDataProxy::Get()->CheckLocalChanged(data.id);
  *row = {data.id, data.author.value_or(""), data.comment.value_or(""), data.saveTime,
          edited ? LOCAL_NEWWER : NO_CHANGE};
  return row;
}

void LevelRepo::SyncComment(const RemoteLevelInfo& data) {
  LocalLevelListingVO* row = Find(data.id);
  RemoteLevelInfo* entry = FindRemoteVersion(data.id);
  // Needs both the row and the entry, so that the comment does not change in one and stay old in
  // the other.
  if (!row || !entry) return;
  entry->comment = data.comment;
  row->Comment = data.comment.value_or("");
}

}  // namespace Match3Editor
