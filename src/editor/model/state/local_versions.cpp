// LevelDataProxy: which version of each level the local files hold, kept in local_version.json.
#include "editor/model/bus/editor_bus.h"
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

LocalLevelInfo ReadEntry(const nlohmann::json& stored) {
  if (!stored.is_object()) throw FormatError("a local version must be an object");
  Json entry = Json::object();
  for (const auto& [name, value] : stored.items()) {
    if (value.is_primitive()) entry[name] = value;
  }
  const auto number = [&](std::string_view name) { return OptionalMember<int32_t>(entry, name).value_or(0); };
  return {.id = number("id"),
          .version = number("version"),
          .author = OptionalMember<std::string>(entry, "author"),
          .saveTime = number("saveTime"),
          .comment = OptionalMember<std::string>(entry, "comment"),
          .localEditAt = number("localEditAt")};
}

std::string WriteEntry(const LocalLevelInfo& info) {
  const auto text = [](const std::optional<std::string>& value) { return value ? Json(*value) : Json(); };
  return DumpJson({{"id", info.id},
                   {"version", info.version},
                   {"author", text(info.author)},
                   {"saveTime", info.saveTime},
                   {"comment", text(info.comment)},
                   {"localEditAt", info.localEditAt}});
}

}  // namespace

// The file can have tens of thousands of members, and an ordered document takes quadratic time for so many. It is
// therefore read into a sorted one, and written entry by entry.

void LevelDataProxy::LoadLocalVersion() {
  LocalLevelVersion.clear();
  const std::string path = LEPathUtility::GetLocalLevelVersionPath();
  if (!Files::Exists(path)) return;
  const bool loaded = CatchAndLog([&] {
    const auto entries = nlohmann::json::parse(Files::ReadText(path), nullptr, false);
    if (!entries.is_object()) throw FormatError(path + " is no JSON object");
    for (const auto& [id, entry] : entries.items()) LocalLevelVersion[Parse<int32_t>(id)] = ReadEntry(entry);
  });
  if (!loaded) LocalLevelVersion.clear();
}

void LevelDataProxy::SaveLocalVersion() const {
  std::string members;
  for (const auto& [id, info] : LocalLevelVersion) {
    members += Format("{0}\"{1}\":{2}", members.empty() ? "" : ",", id, WriteEntry(info));
  }
  Files::Write(LEPathUtility::GetLocalLevelVersionPath(), "{" + members + "}");
}

LocalLevelInfo LevelDataProxy::GetLevelLocalVersion(int32_t id) const {
  return LocalLevelVersion.GetOr(id, {.id = id, .version = -1});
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

void LevelDataProxy::SetLocalSaveTime(int32_t id) {
  const int32_t now = TimeStamps::GetTimeStamp();
  LocalLevelInfo& info = LocalLevelVersion[id];
  info.id = id;
  info.localEditAt = now;
  CatchAndLog([&] { SaveLocalVersion(); });
  EditorBus::Notify(Notifications::LevelLocalChanged, id);
}

void LevelDataProxy::DeleteLocalVersion(int32_t id) {
  LocalLevelVersion.erase(id);
  SaveLocalVersion();
}

void LevelDataProxy::AfterCopyForeign(int32_t first_id, int32_t last_id) {
  LoadLocalLevelIds();
  for (int64_t id = first_id; id <= last_id; ++id) SetLocalSaveTime(static_cast<int32_t>(id));
}

}  // namespace Match3Editor
