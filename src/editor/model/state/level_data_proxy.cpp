/*
 * Opens, creates, copies, imports and saves levels, and keeps the one being edited. Opening reads
 * and deserializes first and then goes through Open, which replaces the level, its history and the
 * edit state together. An import or a reset instead becomes a step in the existing history.
 * changed_ tells SaveLevel whether there are edits to write, and results are told to the editor
 * through EditorBus.
 */
#include "editor/model/state/level_data_proxy.h"

#include <algorithm>

#include "editor/model/bus/editor_bus.h"
#include "editor/model/editor_host.h"
#include "editor/model/le_path_utility.h"
#include "editor/model/level/flat_buffers_help.h"
#include "editor/model/level/level_repository.h"
#include "editor/model/tables/tables.h"
#include "platform/base/files.h"
#include "platform/base/log.h"
#include "platform/base/numbers.h"
#include "platform/base/paths.h"
#include "platform/base/text.h"
#include "platform/scene/preference_store.h"

namespace Match3Editor {

using namespace Engine;

namespace {

constexpr std::string_view kCurrentLevelKey = "STORE_KEY_CURRENT_LEVEL_ID";

struct EditableLevel {
  LevelPtr level;
  std::string snapshot;
  Bytes file;
};

LevelPtr DeserializeFile(int32_t level_id, std::string_view file) {
  Log::Info(Format("/> Deserialize level {0} success.", level_id));
  return LevelMeta::DeserializeFlatbuffers(file, true);
}

// A missing file and one that yields no level end in the same FormatError, so callers never get a
// null level.
LevelPtr RequireLevelIn(int32_t file_id, const std::optional<Bytes>& file) {
  const LevelPtr level = file ? DeserializeFile(file_id, *file) : nullptr;
  if (!level) throw FormatError(LEPathUtility::GetBinaryLevelPath(file_id) + " is missing or holds no level");
  return level;
}

// Does all that can fail in opening a level, and touches nothing.
EditableLevel ReadForEditing(int32_t file_id, int32_t level_id) {
  std::optional<Bytes> file = LevelRepository::ReadBinary(file_id);
  const LevelPtr level = RequireLevelIn(file_id, file);
  // Braces evaluate left to right, so the file is moved out last. The snapshot is made under
  // level_id, which differs from file_id in a copy.
  return {level, level->SerializeToJson(level_id), std::move(*file)};
}

}  // namespace

LevelDataProxy::LevelDataProxy()
    : Proxy(ClassName<LevelDataProxy>()),
      version_file_(LEPathUtility::GetLocalLevelVersionPath(), {.form = InOwnForm}) {
  // The editor works without the list, and each list of the server's has the folder read again.
  CatchAndLog([this] { LoadLocalLevelIds(); });
}

std::shared_ptr<LevelDataProxy> LevelDataProxy::Get() { return EditorBus::RequireProxy<LevelDataProxy>(); }

LevelPtr LevelDataProxy::RequireLevel() const {
  Deref(level_, "the open level");
  return level_;
}

void LevelDataProxy::OnEditorStart() {
  InitCurrentLevelId();
  ResetDefaultProperty();
}

void LevelDataProxy::InitCurrentLevelId() {
  // Level 1 is the default when nothing is stored. Only the id is set here; no level is opened.
  current_level_id_ = SharedPreferences().GetInt(kCurrentLevelKey, 1);
  Log::Info(Format("InitCurrentLevelId = {0}", current_level_id_));
  LoadLocalVersion();
}

void LevelDataProxy::SaveCurrentLevelId() const { SharedPreferences().SetInt(kCurrentLevelKey, current_level_id_); }

void LevelDataProxy::LoadLocalLevelIds() {
  const std::string folder = LEPathUtility::GetLevelRootPath();
  if (!Files::DirectoryExists(folder)) {
    Log::Warning("OnEditorStart: dir " + folder + " is not exist");
    CatchAndLog([&] { Files::CreateDirectories(folder); });
  }
  // Listed before the old ids are cleared, so a folder that cannot be read leaves them as they
  // were.
  const std::vector<std::string> files = Files::List(folder);
  local_level_ids_.clear();
  for (const std::string& file : files) {
    if (!file.ends_with(".bytes") && !file.ends_with(".json")) continue;
    // "12.bytes" gives 12, and "12.json" beside it adds a second 12. A name that is not a number
    // is passed over.
    if (const auto id = TryParse<int32_t>(Text::SplitOnce(file, ".").first)) local_level_ids_.push_back(*id);
  }
}

LevelPtr LevelDataProxy::DeserializeLevelMetaFbs(int32_t level_id) {
  const std::optional<Bytes> bytes = LevelRepository::ReadBinary(level_id);
  return bytes ? DeserializeFile(level_id, *bytes) : nullptr;
}

int32_t LevelDataProxy::DeserializeLevelMetaStep(int32_t level_id) {
  const std::optional<Bytes> bytes = LevelRepository::ReadBinary(level_id);
  return bytes ? FlatBuffersHelp::DeserializeStep(*bytes) : 0;
}

void LevelDataProxy::ResetEditState() {
  copied_.reset();
  locked_.clear();
  hidden_.clear();
  RestartPath();
}

// Sets the fields before the first notification, so handlers see the new level with its own
// history. The snapshot becomes the single first step, which Undo cannot go behind.
void LevelDataProxy::Open(int32_t id, LevelPtr level, std::string snapshot) {
  current_level_id_ = id;
  level_ = std::move(level);
  changed_ = false;
  ResetEditState();
  numbering_ = {};
  history_ = {Step{std::move(snapshot)}};
  history_forward_.clear();
  unrecorded_ = false;
  AnnounceHistory();
  EditorBus::Notify(Notifications::LevelDataLoaded, level_);
  EditorBus::Notify(Notifications::LevelChange, level_);
}

bool LevelDataProxy::LoadLevel(int32_t id) {
  EditableLevel read;
  // Open stays outside the try, so only reading failures are shown as a level that cannot be
  // opened; the level already open is then left as it was.
  try {
    read = ReadForEditing(id, id);
  } catch (const Error& error) {
    const std::string text = Format("Level {0} cannot be opened: {1}", id, error.Message());
    Log::Error(text);
    EditorHost::Current()->ShowError(text, kToastSeconds);
    return false;
  }
  Open(id, std::move(read.level), std::move(read.snapshot));
  return true;
}

void LevelDataProxy::LoadPreviewLevel(int32_t level_id) {
  // The level is only handed to listeners: level_, the history and the current id stay as they
  // are.
  EditorBus::Notify(Notifications::LevelDataPreview, RequireLevelIn(level_id, LevelRepository::ReadBinary(level_id)));
}

void LevelDataProxy::ImportLevel(const std::string& json) {
  // Otherwise the next save would write over the level of the stored id, which the designer has never seen.
  if (!level_) throw InvalidOperationError("no level is open");
  const LevelPtr level = LevelMeta::Deserialize(json);
  // A level that could never be saved must not replace the open one.
  level->SerializeToBinary(current_level_id_);
  // Pending painting gets its own step first, so one undo takes back the import alone.
  RecordPainting();
  RestartPath();
  // PresentRules is taken while level_ is still the old level; Cross swaps these rules back in on
  // undo and keeps the imported ones for redo.
  history_.push_back({level->SerializeToJson(current_level_id_), PresentRules(), std::exchange(numbering_, {})});
  history_forward_.clear();
  level_ = level;
  changed_ = true;
  EditorBus::Notify(Notifications::LevelDataLoaded, level_);
  AnnounceHistory();
}

void LevelDataProxy::CreateLevel(int32_t level_id) {
  Log::Info(Format("CreateLevel levelId = {0}", level_id));
  const auto level = std::make_shared<Match3Editor::LevelMeta>();
  level->config->FillDefaultValue();
  level->SetDefaultPage();
  // Serialized before writing, so a level that cannot be serialized leaves the disk alone.
  const Bytes file = level->SerializeToBinary(level_id);
  WriteMarked({level_id}, [&](int32_t id) { LevelRepository::SaveBinary(id, file); });
  LoadLocalLevelIds();
  // Open sets the id only in memory; the stored one is what InitCurrentLevelId reads at the next
  // start.
  SharedPreferences().SetInt(kCurrentLevelKey, level_id);
  Open(level_id, level, level->SerializeToJson(level_id));
  EditorBus::Notify(Notifications::LevelLocalChanged, level_id);
}

void LevelDataProxy::CopyLevel(int32_t from_id, int32_t to_id) {
  Log::Info(Format("Copy Level from {0} to ${1} ", from_id, to_id));
  if (from_id == to_id) throw ArgumentError(Format("level {0} cannot be copied onto itself", from_id));
  EditableLevel copy = ReadForEditing(from_id, to_id);
  // Writes the source's bytes as they were read, not a new serialization.
  WriteMarked({to_id}, [&](int32_t id) { LevelRepository::SaveBinary(id, copy.file); });
  LoadLocalLevelIds();
  Open(to_id, std::move(copy.level), std::move(copy.snapshot));
  EditorBus::Notify(Notifications::LevelLocalChanged, to_id);
}

void LevelDataProxy::ResetLevel() {
  Log::Info(Format("ResetLevel> levelId={0}", current_level_id_));
  RecordPainting();
  const auto level = std::make_shared<Match3Editor::LevelMeta>();
  level->size = RequireLevel()->size;
  level->config = level_->config;
  // The rules that stay refer to them.
  level->spawnItems = level_->spawnItems;
  level_ = level;
  changed_ = true;
  ResetEditState();
  // Unlike Open, this adds to the history, so Undo brings the cleared board back.
  PushHistory();
  EditorBus::Notify(Notifications::LevelDataLoaded, level_);
  EditorBus::Notify(Notifications::LevelReset);
  // Again, since the tool bar takes "LevelDataLoaded" for the end of the history.
  AnnounceHistory();
}

void LevelDataProxy::SaveLevel() {
  // Its file may have been deleted while it was open.
  if (!changed_ && (!level_ || LEPathUtility::IsBinaryLevelFileExist(current_level_id_))) {
    return Log::Info("No changes. Skip save.");
  }
  WriteMarked({current_level_id_}, [&](int32_t id) { SerializeLevelMetaFbs(id); });
  // Reached only if the write did not throw, so after a failed save the level still counts as
  // changed.
  changed_ = false;
  if (std::ranges::count(local_level_ids_, current_level_id_) == 0) LoadLocalLevelIds();
  EditorBus::Notify(Notifications::LevelLocalChanged, current_level_id_);
}

// Writes the given bytes under their ids. If the third of three files fails, the two already
// written are still announced before the error goes on to the caller.
void LevelDataProxy::SaveChanges(const FilesById& files) {
  std::vector<int32_t> written;
  const auto announce = [&] {
    LoadLocalLevelIds();
    for (const int32_t id : written) EditorBus::Notify(Notifications::LevelLocalChanged, id);
  };
  try {
    WriteMarked(files.Keys(), [&](int32_t id) {
      LevelRepository::SaveBinary(id, files.at(id));
      written.push_back(id);
      OnFileReplaced(id);
    });
  } catch (const Error&) {
    // A failure while announcing is only logged, so the write error is the one rethrown.
    CatchAndLog(announce);
    throw;
  }
  announce();
}

// The level in memory is not reloaded; listeners only learn that its file was replaced.
void LevelDataProxy::OnFileReplaced(int32_t id) const {
  if (level_ && id == current_level_id_) EditorBus::Notify(Notifications::LevelFileReplaced);
}

void LevelDataProxy::SerializeLevelMetaFbs(int32_t level_id) {
  LevelRepository::SaveBinary(level_id, RequireLevel()->SerializeToBinary(level_id));
}

void LevelDataProxy::SerializeLevelMetaJson(int32_t level_id) {
  LevelRepository::SaveJson(level_id, RequireLevel()->SerializeToJson(level_id));
}

void LevelDataProxy::ClearLocal() {
  const std::string folder = LEPathUtility::GetLevelRootPath();
  // Deletes whatever the folder lists, not just level files. The open level stays in memory, and a
  // later SaveLevel writes it again because its file is gone.
  for (const std::string& file : Files::List(folder)) Files::Delete(Paths::Combine(folder, file));
  LocalLevelVersion.clear();
  SaveLocalVersion();
  LoadLocalLevelIds();
}

void LevelDataProxy::SetAiRequestInfo(std::string_view level_name, std::shared_ptr<AiRequestInfo> info) {
  // A second call for the same name replaces the earlier info.
  ai_request_infos_[level_name] = std::move(info);
}

std::shared_ptr<AiRequestInfo> LevelDataProxy::GetAiRequestInfo(std::string_view level_name) const {
  return ai_request_infos_.GetOr(level_name);
}

}  // namespace Match3Editor
