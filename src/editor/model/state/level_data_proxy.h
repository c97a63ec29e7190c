// The level that is being edited and all that goes with it: the brush, the history, and the local level files with
// their versions. Every change is announced on the bus before its operation returns.
//
// No level is open at first, and whatever needs one then raises a NullReferenceError. An operation that fails on a
// file leaves the open level, its changed flag and the level files as they were.
//
// Whenever the process may die, no level file passes for a version that it is not: a change mark is stored before its
// file is written, and a version only afterwards.
#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "editor/model/bus/roles.h"
#include "editor/model/state/bodies.h"
#include "editor/model/state/level_records.h"
#include "platform/base/stored_json.h"

namespace Match3Editor {

struct AiRequestInfo;

using FilesById = Engine::OrderedMap<int32_t, Engine::Bytes>;

class LevelDataProxy final : public Proxy {
 public:
  static constexpr int32_t ERASER_ID = 0;
  static constexpr int32_t COPY_ID = -1;

  LevelDataProxy();

  // The one on the bus; an error when there is none.
  static std::shared_ptr<LevelDataProxy> Get();

  // Null while no level is open. Undo, redo, import and reset replace it.
  const LevelPtr& LevelMeta() const { return level_; }
  // The same; an error while none is open.
  LevelPtr RequireLevel() const;
  int32_t CurrentLevelId() const { return current_level_id_; }
  bool HasChange() const { return changed_; }

  // The brush and the layers

  // The record itself becomes the brush, so later edits of it change what is painted.
  void SetPaintElement(ItemPtr property);
  void SetEraser();
  // The next click copies its cell, and those after it paste.
  void SetCopy();
  // Shows what the brush paints once more, after its views have shown something else.
  void AnnounceBrush() const;
  void SetLayerLock(std::string_view layer, bool is_lock);
  void SetLayerVisible(std::string_view layer, bool is_visible);
  const Engine::OrderedSet<std::string>& LockedLayers() const { return locked_; }
  const Engine::OrderedSet<std::string>& HiddenLayers() const { return hidden_; }
  // Gives the brush a new record with its element's defaults.
  void ResetDefaultProperty();
  void OnLevelConfigChange();
  // Whether painting an element onto an equal one erases it.
  bool EraseBySameElement() const { return erase_by_same_element_; }
  void SetEraseBySameElement(bool erase) { erase_by_same_element_ = erase; }

  // Painting

  // Whether the page exists and has room for the brush at that cell.
  bool ValidPosition(int32_t x, int32_t y, int32_t page_index) const;
  void CopyCell(int32_t x, int32_t y, int32_t page_index);
  // One touch of the brush, without a history entry.
  void Paint(const PaintArgs& cell);
  // A click is one history entry, and so is a whole stroke. What is refused, or only copies, is none.
  void OnPaintOne(const PaintArgs& cell);
  void OnPaintBatchBegin() {}
  void OnBatchPaintStep(const PaintArgs& cell) { Paint(cell); }
  void OnBatchPaintEnded() { RecordPainting(); }
  // Applies the brush to one cell and no more: nothing else is cleared, announced or recorded.
  void WriteToData(int32_t x, int32_t y, int32_t page_index);
  // As quietly, one record into one layer; null empties the cell.
  void Write0(int32_t x, int32_t y, std::string_view layer, const ItemPtr& property, int32_t page_index);
  // Whether painting the record there would erase the cell instead. Removing a cell twice does not bring it back.
  bool Same0(int32_t x, int32_t y, std::string_view layer, const ItemPtr& property, int32_t page_index) const;
  static void NotifyAdd(UpdateElementArgs change);
  static void NotifyDel(UpdateElementArgs change);

  // History. It covers the pages; the rules and the spawn items stay as they are now, except across an import.

  void PushHistory();
  void Undo();
  void Redo();
  void ReSize(std::string_view dir, std::string_view action, int32_t page_index);
  void AddPage(int32_t page_index);
  void DeletePage(int32_t page_index);

  // Levels and their files

  void OnEditorStart();
  void InitCurrentLevelId();
  void SaveCurrentLevelId() const;
  // Of the .bytes and .json files; an id that has both is listed twice.
  const std::vector<int32_t>& LocalLevelIds() const { return local_level_ids_; }
  void LoadLocalLevelIds();
  // False, with the reason as a toast and in the log, when the file is missing or holds no level that can be edited.
  bool LoadLevel(int32_t id);
  // An error when there is no level to show.
  void LoadPreviewLevel(int32_t level_id);
  // With its runtime form. Null when the file is missing or holds no level; an error when it is damaged.
  static LevelPtr DeserializeLevelMetaFbs(int32_t level_id);
  // The level's moves; 0 when it has no file. Safe on any thread.
  static int32_t DeserializeLevelMetaStep(int32_t level_id);
  // Takes the place of the open level, and its id.
  void ImportLevel(const std::string& json);
  void CreateLevel(int32_t level_id);
  // Replaces the file of `to_id` and opens it.
  void CopyLevel(int32_t from_id, int32_t to_id);
  // Keeps the rules and drops every page.
  void ResetLevel();
  void SaveLevel();
  // A tool's work. All the levels are marked as changed with one write; a failure leaves those before it saved.
  void SaveChanges(const FilesById& files);
  // A pull or a tool has written this level's file. Sends "LevelFileReplaced" if it is the open one's.
  void OnFileReplaced(int32_t id) const;
  void SerializeLevelMetaFbs(int32_t level_id);
  void SerializeLevelMetaJson(int32_t level_id);
  // Deletes every level file and all versions.
  void ClearLocal();

  // Local versions

  // Another editor may be at work on the same levels. Its entries stay, and are known here from then on.
  void SaveLocalVersion();
  // The same without a save.
  void RefreshLocalVersion();
  // Refreshes as well. Gives the levels that another editor has saved or fetched since the last call, for the start of
  // a pull and its end.
  Engine::OrderedSet<int32_t> TakeChangedElsewhere();
  // A level without an entry has version -1.
  LocalLevelInfo GetLevelLocalVersion(int32_t id) const;
  // Before these are written: stores the version -1 for each whose entry would otherwise not get it fetched again, were
  // the process to die before SetLocalVersion is stored.
  void ExpectFetched(const std::vector<RemoteLevelInfo>& levels);
  // Marks the level as synchronised. Like the next two, it is stored by the next SaveLocalVersion.
  void SetLocalVersion(int32_t id, int32_t ver, int32_t save_time);
  void SetLocalComment(int32_t id, std::optional<std::string> comment);
  // Marks the level as changed here.
  void SetLocalSaveTime(int32_t id);
  void DeleteLocalVersion(int32_t id);
  // Also true for a level file without an entry, which may hold anything.
  bool CheckLocalChanged(int32_t id) const;

  Engine::OrderedMap<int32_t, LocalLevelInfo> LocalLevelVersion;

  // The last AI job of each level, for as long as the editor runs

  void SetAiRequestInfo(std::string_view level_name, std::shared_ptr<AiRequestInfo> info);
  std::shared_ptr<AiRequestInfo> GetAiRequestInfo(std::string_view level_name) const;

 private:
  class Touch;

  struct Brush {
    int32_t id = 1;
    std::string layer{LEGlobal::LAYER_ELEMENTS};
    ItemPtr property;     // The copy brush keeps the record of the brush before it, and with it its size.
    ItemPtr picked = {};  // The same as the designer took it, before a path was numbered with it.
  };

  // The brush before and after it painted numbered elements. Null when it painted none.
  struct Numbering {
    ItemPtr before, after;
  };

  // The rules refer to the spawn items by position, so the two stay together.
  struct Rules {
    std::shared_ptr<LevelConfig> config;
    std::vector<ItemPtr> spawn_items;
  };

  struct Step {
    std::string snapshot;  // The level after the step, as JSON.
    // Only an import has them: the rules on its other side, which undoing or redoing it brings back.
    std::optional<Rules> other_rules = {};
    Numbering numbering = {};
  };

  bool IsEditable(std::string_view layer) const { return !locked_.contains(layer) && !hidden_.contains(layer); }
  bool IsAboutToCopy() const { return brush_.id == COPY_ID && !copied_; }
  Brush PresentBrush() const;
  void AdvanceBrushIndex();
  void TakeNumbered(const ItemPtr& brush);
  // For another board: the next path has the first number again.
  void RestartPath();
  // Gives a brush that is still as in `from` the number that it has in `to`.
  void Renumber(const ItemPtr& from, const ItemPtr& to);

  void AnnounceHistory() const;
  void RecordPainting();
  Rules PresentRules() const { return {level_->config, level_->spawnItems}; }
  // Goes back or forth over `step`, to the board of `snapshot`.
  void Cross(Step& step, const std::string& snapshot);
  void FinishPageEdit(std::string_view notification);
  void ResetEditState();
  void Open(int32_t id, LevelPtr level, std::string snapshot);
  // The entries of local_version.json as this program writes them.
  static Engine::Json InOwnForm(const Engine::Json& entries);
  void LoadLocalVersion();
  // Takes all that can be read, and then raises an error for the rest.
  void TakeLocalVersions(const Engine::Json& entries);
  void ShareLocalVersion(bool save);
  // Stores the marks, and then has each level's file written. When that fails, the rest get their entries back.
  void WriteMarked(const std::vector<int32_t>& ids, const std::function<void(int32_t id)>& write);

  LevelPtr level_;
  int32_t current_level_id_ = 0;
  bool changed_ = false;
  Brush brush_;
  Numbering numbering_;  // Since the last history entry.
  std::optional<CopiedCell> copied_;
  Engine::OrderedSet<std::string> locked_;
  Engine::OrderedSet<std::string> hidden_;
  bool erase_by_same_element_ = true;

  // The last of `history_` is the present state, and its first the level as it was opened.
  std::vector<Step> history_;
  std::vector<Step> history_forward_;
  bool unrecorded_ = false;  // A stroke under way has painted something since.

  std::vector<int32_t> local_level_ids_;
  Engine::StoredJson version_file_;
  Engine::OrderedSet<int32_t> changed_elsewhere_;  // Since the last TakeChangedElsewhere.
  Engine::OrderedMap<std::string, std::shared_ptr<AiRequestInfo>> ai_request_infos_;
};

}  // namespace Match3Editor
