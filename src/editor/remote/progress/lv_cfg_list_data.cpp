/*
 * Holds the curves and version entries of the tool's levels and works out how each stands against
 * the server. Init loads both from disk and then listens for CSV imports, which replace curves,
 * mark their levels as edited and save the version file. A localEditAt above zero is what marks a
 * level as changed. The key list has to match the keys of the local version map, so both change
 * together. Views hear of changes through CfgNotification.
 */
#include "editor/remote/progress/lv_cfg_list_data.h"

#include "editor/model/time_stamps.h"
#include "editor/remote/progress/cfg_auth.h"
#include "editor/remote/progress/cfg_const.h"
#include "editor/remote/progress/cfg_notification.h"
#include "platform/base/files.h"
#include "platform/base/format.h"
#include "platform/base/json.h"
#include "platform/base/log.h"
#include "platform/base/paths.h"

namespace Match3Editor {

using namespace Engine;

namespace {

struct CfgStoreState {
  std::shared_ptr<LvCfgListData> instance;
};

// Members that are missing take defaults, but an entry that is no object throws, and
// LoadLocalVersion then drops the whole list.
VersionData ReadVersion(const Json& entry) {
  if (!entry.is_object()) throw FormatError("a version must be an object");
  return {.version = OptionalMember<uint32_t>(entry, "version").value_or(0),
          .author = OptionalMember<std::string>(entry, "author").value_or(""),
          .time = OptionalMember<int32_t>(entry, "time").value_or(0),
          .comment = OptionalMember<std::string>(entry, "comment").value_or(""),
          .localEditAt = OptionalMember<int32_t>(entry, "localEditAt").value_or(0)};
}

}  // namespace

// A new store is empty until Init is called.
LvCfgListData& LvCfgListData::Instance() {
  auto& instance = World::Get<CfgStoreState>().instance;
  if (!instance) instance = std::make_shared<LvCfgListData>();
  return *instance;
}

void LvCfgListData::ClearInstance() {
  // Empties the slot first, while the local pointer keeps the store alive until its handler is
  // unregistered.
  if (const auto store = std::exchange(World::Get<CfgStoreState>().instance, nullptr)) {
    CfgNotification::Unregister<CurvesByLevel>(CfgConst::CsvImportCompleted,
                                               Bind<&LvCfgListData::OnConfigListUpdated>(store.get()));
  }
}

// Starts over from an empty store. Calling it again is fine for the bus, which does not add the
// same handler twice.
void LvCfgListData::Init() {
  *this = {};
  LoadAllData();
  CfgNotification::Register<CurvesByLevel>(CfgConst::CsvImportCompleted,
                                           Bind<&LvCfgListData::OnConfigListUpdated>(this));
}

// The message goes out after both loads, so that views never see entries from one and old curves
// from the other.
void LvCfgListData::LoadAllData() {
  LoadLocalVersion();
  LoadLocalData();
  CfgNotification::Send(CfgConst::ConfigListUpdated);
}

void LvCfgListData::LoadLocalVersion() {
  local_versionMap.clear();
  localVersionKeys.clear();
  const std::string path = CfgConst::VersionFilePath();
  if (!Files::Exists(path)) return;
  try {
    const Json entries = ParseJson(Files::ReadText(path), path);
    // A null document counts as an empty list, as it has no items to go through.
    if (!entries.is_object() && !entries.is_null()) throw FormatError(path + " is no JSON object");
    for (const auto& [lv, entry] : entries.items()) UpdateLocalVersion(lv, ReadVersion(entry));
  } catch (const Error& error) {
    Log::Error(Format("[LvCfgListData] 加载版本文件失败: {0}", error));
    // Entries read before the error are dropped too, so that no partial list remains.
    local_versionMap.clear();
    localVersionKeys.clear();
  }
}

void LvCfgListData::SaveLocalVersion() const {
  Json entries = Json::object();
  for (const auto& [lv, entry] : local_versionMap) {
    entries[lv] = {{"version", entry.version},
                   {"author", entry.author},
                   {"time", entry.time},
                   {"comment", entry.comment},
                   {"localEditAt", entry.localEditAt}};
  }
  // A failed write leaves the entries in memory as they are; the user only gets a toast.
  if (!CatchAndLog([&] { Files::Write(CfgConst::VersionFilePath(), DumpJson(entries)); })) {
    CfgNotification::Send<std::string>(CfgConst::Toast, "The version file could not be written.");
  }
}

// Adds to the curves already held without clearing them. When two names end in the same digits,
// the later one wins: "b5.bytes" replaces "a5.bytes". A bad file is logged and the rest still
// load.
void LvCfgListData::LoadLocalData() {
  for (const auto& [lv, path] : CfgConst::ListCurveFiles()) {
    if (lv.empty()) {
      Log::Error("LoadLocalData: file name " + Paths::Stem(path) + " is not valid");
      continue;
    }
    try {
      m_DataMap.insert_or_assign(lv, LCEFlatBufferHelper::Deserialize(Files::Read(path)));
    } catch (const Error& error) {
      Log::Error(Format("LoadLocalData: cannot read {0}: {1}", path, error));
    }
  }
}

std::optional<Bytes> LvCfgListData::GetLevelDataBytes(const std::string& lv) const {
  if (const StepProgressPtr data = GetData(lv)) return LCEFlatBufferHelper::Serialize(*data);
  Log::Error("GetLevelDataBytes: level " + lv + " not found");
  return std::nullopt;
}

void LvCfgListData::UpdateData(const std::string& lv, StepProgressPtr data, bool update_view) {
  m_DataMap[lv] = std::move(data);
  if (update_view) CfgNotification::Send<std::string>(CfgConst::UpdateItemData, lv);
}

// Compares the contents, not the pointers; a level that is not held counts as different.
bool LvCfgListData::IsDifferent(const std::string& lv, const StepProgressData& data) const {
  const StepProgressPtr held = GetData(lv);
  return !held || *held != data;
}

// Needs two things: word from the server, through the full list or this level's own entry, and
// curves held here unless the version is 0. A level at version 3 without curves is therefore not
// pulled yet.
bool LvCfgListData::IsPulled(const std::string& lv) const {
  return (list_pulled_ || remote_versionMap.contains(lv)) && (GetData(lv) || GetVersion(lv) == 0);
}

// The level must have a local entry. A newer server version is tested first and so hides a local
// edit: local 3 against remote 4 gives REMOTE_NEWWER even when edited. At equal versions an edit
// gives LOCAL_NEWWER, and without a server entry NEW. The entry returned is the one that decided
// the status.
LvCfgListData::ItemStatus LvCfgListData::GetItemStatus(const std::string& lv) const {
  using enum LevelItemStatus;
  const VersionData& local = local_versionMap.at(lv);
  const VersionData* remote = remote_versionMap.TryGet(lv);
  if (remote && local.version < remote->version) return {REMOTE_NEWWER, *remote};
  if (local.localEditAt <= 0) return {NO_CHANGE, local};
  return {remote ? LOCAL_NEWWER : NEW, local};
}

std::vector<std::string> LvCfgListData::GetChangedLevelIds() const {
  std::vector<std::string> changed;
  for (const auto& [lv, entry] : local_versionMap) {
    if (entry.localEditAt > 0) changed.push_back(lv);
  }
  return changed;
}

void LvCfgListData::UpdateLocalVersion(const std::string& lv, VersionData version) {
  // The insertion reports true only for a new key, which keeps duplicates out of the key list.
  if (local_versionMap.insert_or_assign(lv, std::move(version)).second) localVersionKeys.push_back(lv);
}

// Takes back the edit marks and returns the levels that had one. Those at version 0 lose their
// entry altogether. The ids are collected beforehand because the loop erases from the map they
// come from. With nothing marked, it neither saves nor sends a message.
std::vector<std::string> LvCfgListData::ForgetLostImports() {
  std::vector<std::string> lost = GetChangedLevelIds();
  if (lost.empty()) return lost;
  for (const std::string& lv : lost) {
    local_versionMap.at(lv).localEditAt = 0;
    if (GetVersion(lv) == 0) local_versionMap.erase(lv);
  }
  localVersionKeys = local_versionMap.Keys();
  SaveLocalVersion();
  CfgNotification::Send(CfgConst::ConfigListUpdated);
  return lost;
}

// Does nothing for a level without an entry, so the entry has to be created first.
void LvCfgListData::UpdateEditAt(const std::string& lv) {
  if (VersionData* entry = local_versionMap.TryGet(lv)) entry->localEditAt = TimeStamps::GetChangeMark();
}

void LvCfgListData::UpdateByPush(const std::string& lv, uint32_t version, std::string comment) {
  // Leaves localEditAt at 0 and goes to both sides, so the level then shows as NO_CHANGE.
  const VersionData pushed{.version = version,
                           .author = CfgAuth::Instance().AuthName(),
                           .time = TimeStamps::GetUnixTime(),
                           .comment = std::move(comment)};
  UpdateLocalVersion(lv, pushed);
  UpdateRemoteVersion(lv, pushed);
}

void LvCfgListData::OnConfigListUpdated(const CurvesByLevel& imported) {
  for (const auto& [lv, data] : imported) {
    // A curve file gives its level no entry, and without one it could not be pushed.
    if (!m_DataMap.contains(lv) || !local_versionMap.contains(lv)) {
      // An entry whose curves are not held is replaced as well and starts again at version 0, so
      // any higher version on the server shows as newer.
      UpdateLocalVersion(lv, {.author = CfgAuth::Instance().AuthName()});
    }
    // Marked before UpdateData, whose message goes out at once: a handler that asks for the status
    // must already find the edit.
    UpdateEditAt(lv);
    UpdateData(lv, data, true);
  }
  // One write after the loop serves the whole import. It stores the entries and their edit marks,
  // not the curves.
  SaveLocalVersion();
}

}  // namespace Match3Editor
