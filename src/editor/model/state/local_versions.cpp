// LevelDataProxy: which version of each level the local files hold, kept in local_version.json.
#include "editor/model/editor_host.h"
#include "editor/model/le_path_utility.h"
#include "editor/model/state/level_data_proxy.h"
#include "editor/model/time_stamps.h"
#include "platform/base/files.h"
#include "platform/base/json.h"
#include "platform/base/log.h"
#include "platform/base/numbers.h"

namespace Match3Editor {

using namespace Engine;

namespace {

// Only version and localEditAt must be there, since without them nothing tells how the local file
// stands to the server's. A missing id or saveTime reads as 0, and a missing replaces as -1, the
// value that WriteEntry leaves out.
LocalLevelInfo ReadEntry(const Json& entry) {
  const auto number = [&](std::string_view name) { return OptionalMember<int32_t>(entry, name).value_or(0); };
  return {.id = number("id"),
          .version = RequiredMember<int32_t>(entry, "version"),
          .author = OptionalMember<std::string>(entry, "author"),
          .saveTime = number("saveTime"),
          .comment = OptionalMember<std::string>(entry, "comment"),
          .localEditAt = RequiredMember<int32_t>(entry, "localEditAt"),
          .replaces = OptionalMember<int32_t>(entry, "replaces").value_or(-1)};
}

Json WriteEntry(const LocalLevelInfo& info) {
  const auto text = [](const std::optional<std::string>& value) { return value ? Json(*value) : Json(); };
  Json entry = {{"id", info.id},
                {"version", info.version},
                {"author", text(info.author)},
                {"saveTime", info.saveTime},
                {"comment", text(info.comment)},
                {"localEditAt", info.localEditAt}};
  if (info.replaces >= 0) entry["replaces"] = info.replaces;
  return entry;
}

Json WriteEntries(const OrderedMap<int32_t, LocalLevelInfo>& versions) {
  Json entries = Json::object();
  for (const auto& [id, info] : versions) entries[ToText(id)] = WriteEntry(info);
  return entries;
}

}  // namespace

// Takes each entry through ReadEntry and WriteEntry, so members that were left out get their
// defaults. Unlike TakeLocalVersions, it stops at the first entry that cannot be read.
Json LevelDataProxy::InOwnForm(const Json& entries) {
  Json own = Json::object();
  for (const auto& entry : entries.items())
    own[ToText(Parse<int32_t>(entry.key()))] = WriteEntry(ReadEntry(entry.value()));
  return own;
}

void LevelDataProxy::LoadLocalVersion() {
  LocalLevelVersion.clear();
  if (version_file_.Load([this](const Json& entries) { TakeLocalVersions(entries); })) return;
  constexpr float kSecondsToRead = 10;
  EditorHost::Current()->ShowError(
      "local_version.json cannot be read. Levels whose version is lost count as changed here.", kSecondsToRead);
  // What TakeLocalVersions could read is in the map by now and is stored again. If that fails too,
  // the error is only logged, and loading goes on.
  CatchAndLog([&] { SaveLocalVersion(); });
}

void LevelDataProxy::TakeLocalVersions(const Json& entries) {
  std::exception_ptr fault;
  LocalLevelVersion.clear();
  for (const auto& entry : entries.items()) {
    try {
      LocalLevelVersion.insert_or_assign(Parse<int32_t>(entry.key()), ReadEntry(entry.value()));
    } catch (const Error&) {
      // The loop goes on past a damaged entry. If 5 is damaged among 4, 5 and 6, then 4 and 6 are
      // in the map when the error is raised.
      fault = std::current_exception();
    }
  }
  if (fault) std::rethrow_exception(fault);
}

void LevelDataProxy::RefreshLocalVersion() { ShareLocalVersion(false); }

OrderedSet<int32_t> LevelDataProxy::TakeChangedElsewhere() {
  RefreshLocalVersion();
  // Not reached when the refresh fails, so the levels noted until then stay in the set for the
  // next call.
  return std::exchange(changed_elsewhere_, {});
}

void LevelDataProxy::SaveLocalVersion() { ShareLocalVersion(true); }

void LevelDataProxy::ShareLocalVersion(bool save) {
  // Holds this editor's own unsaved entries too, so what differs from it after the merge has come
  // from elsewhere.
  const auto former = LocalLevelVersion;
  const auto former_entry = [&](int32_t id) { return former.GetOr(id, {.version = -1}); };
  Json entries = WriteEntries(LocalLevelVersion);
  const auto take = [this](const Json& merged) { TakeLocalVersions(merged); };
  // The error is held back because TakeLocalVersions may have replaced the map before raising it,
  // and those differences must still be noted and announced.
  std::exception_ptr error;
  try {
    if (save) {
      version_file_.Save(entries, take);
    } else {
      version_file_.Refresh(entries, take);
    }
  } catch (const Error&) {
    error = std::current_exception();
  }
  for (const auto& [id, info] : LocalLevelVersion) {
    if (!info.IsOfSameFile(former_entry(id))) changed_elsewhere_.Add(id);
  }
  // Another editor has pulled the open level. Saved from the board as it is, it would pass for a change of that
  // version.
  const int32_t version = GetLevelLocalVersion(current_level_id_).version;
  if (version >= 0 && version != former_entry(current_level_id_).version) OnFileReplaced(current_level_id_);
  if (error) std::rethrow_exception(error);
}

LocalLevelInfo LevelDataProxy::GetLevelLocalVersion(int32_t id) const {
  return LocalLevelVersion.GetOr(id, {.id = id, .version = -1});
}

bool LevelDataProxy::CheckLocalChanged(int32_t id) const {
  const LocalLevelInfo* info = LocalLevelVersion.TryGet(id);
  return info ? info->localEditAt > 0 : LEPathUtility::IsBinaryLevelFileExist(id);
}

void LevelDataProxy::SetLocalVersion(int32_t id, int32_t ver, int32_t save_time) {
  LocalLevelInfo& info = LocalLevelVersion[id];
  info.id = id;
  info.version = ver;
  info.saveTime = save_time;
  info.localEditAt = 0;
  info.replaces = -1;
}

// Does nothing for a level without an entry, so for a new one SetLocalVersion has to come first.
void LevelDataProxy::SetLocalComment(int32_t id, std::optional<std::string> comment) {
  if (LocalLevelInfo* info = LocalLevelVersion.TryGet(id)) info->comment = std::move(comment);
}

void LevelDataProxy::ExpectFetched(const std::vector<RemoteLevelInfo>& levels) {
  bool any = false;
  for (const RemoteLevelInfo& level : levels) {
    LocalLevelInfo* info = LocalLevelVersion.TryGet(level.id);
    if (!LEPathUtility::IsBinaryLevelFileExist(level.id)) {
      SetLocalVersion(level.id, -1, 0);
      // A local 7 that is to be replaced by 5 would leave the older file passing for 7. A local 3
      // needs no mark, as the server's 5 is still newer than it.
      any = true;
    } else if (info && info->version > level.version) {
      info->version = -1;
      any = true;
    }
  }
  if (any) SaveLocalVersion();
}

// The mark always grows: with 100 stored and the clock at 100 it becomes 101, with the clock at
// 105 it becomes 105. A level without an entry gets one of version 0.
void LevelDataProxy::SetLocalSaveTime(int32_t id) {
  const int32_t now = TimeStamps::GetChangeMark();
  LocalLevelInfo& info = LocalLevelVersion[id];
  info.id = id;
  // Another editor may have pushed a change of the same second, and must tell this one from it.
  info.localEditAt = std::max(now, SaturatingAdd(info.localEditAt, 1));
}

void LevelDataProxy::WriteMarked(const std::vector<int32_t>& ids, const std::function<void(int32_t id)>& write) {
  if (ids.empty()) return;
  const auto former = LocalLevelVersion;
  bool stored = false;
  auto unwritten = ids.begin();
  try {
    for (const int32_t id : ids) SetLocalSaveTime(id);
    SaveLocalVersion();
    stored = true;
    for (; unwritten != ids.end(); ++unwritten) write(*unwritten);
  } catch (const Error&) {
    // `unwritten` stands at the level whose write failed, or at the first if the marks could not
    // be stored. With 4, 5 and 6 and a failure at 5, level 4 keeps its mark, while 5 and 6 get
    // their former entries back or lose the new ones.
    for (; unwritten != ids.end(); ++unwritten) {
      const LocalLevelInfo* info = former.TryGet(*unwritten);
      info ? void(LocalLevelVersion[*unwritten] = *info) : void(LocalLevelVersion.erase(*unwritten));
    }
    // The file holds marks for levels that were never written, so it is stored once more. A
    // failure here is only logged, and the caller gets the first error.
    if (stored) CatchAndLog([&] { SaveLocalVersion(); });
    throw;
  }
}

void LevelDataProxy::DeleteLocalVersion(int32_t id) {
  LocalLevelVersion.erase(id);
  SaveLocalVersion();
}

}  // namespace Match3Editor
