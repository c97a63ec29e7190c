// LevelDataProxy: undo and redo, and the edits of whole pages.
#include "editor/model/bus/editor_bus.h"
#include "editor/model/state/level_data_proxy.h"

namespace Match3Editor {

namespace {

template <class T>
void MoveLast(std::vector<T>& from, std::vector<T>& to) {
  to.push_back(std::move(from.back()));
  from.pop_back();
}

}  // namespace

void LevelDataProxy::AnnounceHistory() const {
  // The first step is the state the level was opened in and cannot be undone, so three steps mean
  // two undos.
  EditorBus::Notify(Notifications::HistoryChanged,
                    IntPair(static_cast<int32_t>(history_.size()) - 1, static_cast<int32_t>(history_forward_.size())));
}

void LevelDataProxy::PushHistory() {
  // The snapshot comes first: if serializing throws, numbering_ has not been taken and the history
  // is unchanged.
  history_.push_back({RequireLevel()->SerializeToJson(current_level_id_), {}, std::exchange(numbering_, {})});
  history_forward_.clear();
  unrecorded_ = false;
  AnnounceHistory();
}

void LevelDataProxy::RecordPainting() {
  if (unrecorded_) PushHistory();
}

// Replaces the level with the snapshot's board but keeps the present config and spawn items, so
// undo does not revert rule edits. A step that carries other_rules swaps them instead, leaving the
// replaced rules in the step for the way back.
void LevelDataProxy::Cross(Step& step, const std::string& snapshot) {
  const LevelPtr level = LevelMeta::Deserialize(snapshot);
  Rules rules = PresentRules();
  if (step.other_rules) std::swap(rules, *step.other_rules);
  level->config = std::move(rules.config);
  level->spawnItems = std::move(rules.spawn_items);
  level_ = level;
}

void LevelDataProxy::Undo() {
  // Painting not yet recorded becomes a step of its own, which this undo then takes back.
  RecordPainting();
  if (history_.size() < 2) return;
  // A step's snapshot is the state after it, so undoing the last one restores the one before.
  Cross(history_.back(), history_[history_.size() - 2].snapshot);
  MoveLast(history_, history_forward_);
  changed_ = true;
  EditorBus::Notify(Notifications::EditingUnDo, level_);
  AnnounceHistory();
  const Numbering undone = history_forward_.back().numbering;
  Renumber(undone.after, undone.before);
}

void LevelDataProxy::Redo() {
  // If this records a step, it empties history_forward_ and there is nothing left to redo.
  RecordPainting();
  if (history_forward_.empty()) return;
  Cross(history_forward_.back(), history_forward_.back().snapshot);
  MoveLast(history_forward_, history_);
  changed_ = true;
  EditorBus::Notify(Notifications::EditingReDo, level_);
  AnnounceHistory();
  const Numbering redone = history_.back().numbering;
  Renumber(redone.before, redone.after);
}

void LevelDataProxy::ReSize(std::string_view dir, std::string_view action, int32_t page_index) {
  RecordPainting();
  RequireLevel()->Resize(dir, action, page_index);
  FinishPageEdit(Notifications::SizeChange);
}

void LevelDataProxy::AddPage(int32_t page_index) {
  RecordPainting();
  RequireLevel()->AddPage(page_index);
  FinishPageEdit(Notifications::PageChange);
}

void LevelDataProxy::DeletePage(int32_t page_index) {
  RecordPainting();
  RequireLevel()->DeletePage(page_index);
  FinishPageEdit(Notifications::PageChange);
}

void LevelDataProxy::FinishPageEdit(std::string_view notification) {
  changed_ = true;
  EditorBus::Notify(Notifications::LevelDataLoaded, level_);
  EditorBus::Notify(notification, level_);
  // Pushed after LevelDataLoaded, so that the history counts it announces come last.
  PushHistory();
}

}  // namespace Match3Editor
