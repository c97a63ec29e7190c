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

LocalLevelInfo ReadEntry(const Json& entry) {
  const auto number = [&](std::string_view name) { return OptionalMember<int32_t>(entry, name).value_or(0); };
  return {.id = number("id"),
          .version = RequiredMember<int32_t>(entry, "version"),
          .author = OptionalMember<std::string>(entry, "author"),
          .saveTime = number("saveTime"),
          .comment = OptionalMember<std::string>(entry, "comment"),
          .localEditAt = RequiredMember<int32_t>(entry, "localEditAt")};
}

Json WriteEntry(const LocalLevelInfo& info) {
  const auto text = [](const std::optional<std::string>& value) { return value ? Json(*value) : Json(); };
  return {{"id", info.id},
          {"version", info.version},
          {"author", text(info.author)},
          {"saveTime", info.saveTime},
          {"comment", text(info.comment)},
          {"localEditAt", info.localEditAt}};
}

void SetAside(const std::string& path) {
  const auto aside = [&](int32_t number) { return Format("{0}.damaged-{1}", path, number); };
  int32_t number = 1;
  while (Files::Exists(aside(number))) ++number;
  if (Files::Exists(path)) Files::Move(path, aside(number));
}

}  // namespace

void LevelDataProxy::LoadLocalVersion() {
  LocalLevelVersion.clear();
  const std::string path = LEPathUtility::GetLocalLevelVersionPath();
  if (!Files::Exists(path)) return;
  std::string fault;
  const auto attempt = [&](auto read) {
    try {
      read();
    } catch (const Error& error) {
      fault = error.Message();
    }
  };
  attempt([&] {
    const Json entries = ParseJson(Files::ReadText(path));
    if (!entries.is_object()) throw FormatError("it is no JSON object");
    for (const auto& entry : entries.items()) {
      attempt([&] { LocalLevelVersion.insert_or_assign(Parse<int32_t>(entry.key()), ReadEntry(entry.value())); });
    }
  });
  version_file_damaged_ = !fault.empty();
  if (!version_file_damaged_) return;

  constexpr float kSecondsToRead = 10;
  Log::Error(Format("{0} is damaged: {1}", path, fault));
  EditorHost::Current()->ShowError("local_version.json is damaged. Levels whose version is lost count as changed here.",
                                   kSecondsToRead);
  CatchAndLog([&] { SaveLocalVersion(); });
}

void LevelDataProxy::SaveLocalVersion() {
  const std::string path = LEPathUtility::GetLocalLevelVersionPath();
  if (version_file_damaged_) SetAside(path);
  version_file_damaged_ = false;
  Json entries = Json::object();
  for (const auto& [id, info] : LocalLevelVersion) entries[ToText(id)] = WriteEntry(info);
  Files::Write(path, DumpJson(entries));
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
}

void LevelDataProxy::SetLocalComment(int32_t id, std::optional<std::string> comment) {
  if (LocalLevelInfo* info = LocalLevelVersion.TryGet(id)) info->comment = std::move(comment);
}

void LevelDataProxy::ExpectFetched(const std::vector<RemoteLevelInfo>& levels) {
  bool any = false;
  for (const RemoteLevelInfo& level : levels) {
    LocalLevelInfo* info = LocalLevelVersion.TryGet(level.id);
    if (!LEPathUtility::IsBinaryLevelFileExist(level.id)) {
      SetLocalVersion(level.id, -1, 0);
      any = true;
    } else if (info && info->version > level.version) {
      info->version = -1;
      any = true;
    }
  }
  if (any) SaveLocalVersion();
}

void LevelDataProxy::SetLocalSaveTime(int32_t id) {
  const int32_t now = TimeStamps::GetTimeStamp();
  LocalLevelInfo& info = LocalLevelVersion[id];
  info.id = id;
  info.localEditAt = now;
}

void LevelDataProxy::WriteMarked(const std::vector<int32_t>& ids, const std::function<void(int32_t id)>& write) {
  if (ids.empty()) return;
  auto without_unwritten = LocalLevelVersion;
  bool stored = false;
  try {
    for (const int32_t id : ids) SetLocalSaveTime(id);
    SaveLocalVersion();
    stored = true;
    for (const int32_t id : ids) {
      write(id);
      without_unwritten[id] = LocalLevelVersion.at(id);
    }
  } catch (const Error&) {
    LocalLevelVersion = std::move(without_unwritten);
    if (stored) CatchAndLog([&] { SaveLocalVersion(); });
    throw;
  }
}

void LevelDataProxy::DeleteLocalVersion(int32_t id) {
  LocalLevelVersion.erase(id);
  SaveLocalVersion();
}

}  // namespace Match3Editor
