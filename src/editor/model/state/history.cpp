// LevelDataProxy: undo and redo, and the edits of whole pages.
#include "editor/model/bus/editor_bus.h"
#include "editor/model/state/level_data_proxy.h"

namespace Match3Editor {

namespace {

void MoveLast(std::vector<std::string>& from, std::vector<std::string>& to) {
  to.push_back(std::move(from.back()));
  from.pop_back();
}

}  // namespace

void LevelDataProxy::AnnounceHistory() const {
  EditorBus::Notify(Notifications::HistoryChanged,
                    IntPair(static_cast<int32_t>(history_.size()) - 1, static_cast<int32_t>(history_forward_.size())));
}

void LevelDataProxy::PushHistory() {
  history_.push_back(RequireLevel()->SerializeToJson(current_level_id_));
  history_forward_.clear();
  AnnounceHistory();
}

// The rules refer to the spawn items by position, so the two stay together.
LevelPtr LevelDataProxy::Rebuild(const std::string& snapshot) const {
  LevelPtr level = LevelMeta::Deserialize(snapshot);
  level->config = level_->config;
  level->spawnItems = level_->spawnItems;
  return level;
}

void LevelDataProxy::Undo() {
  if (history_.size() < 2) return;
  level_ = Rebuild(history_[history_.size() - 2]);
  MoveLast(history_, history_forward_);
  changed_ = true;
  EditorBus::Notify(Notifications::EditingUnDo, level_);
  AnnounceHistory();
}

void LevelDataProxy::Redo() {
  if (history_forward_.empty()) return;
  level_ = Rebuild(history_forward_.back());
  MoveLast(history_forward_, history_);
  changed_ = true;
  EditorBus::Notify(Notifications::EditingReDo, level_);
  AnnounceHistory();
}

void LevelDataProxy::ReSize(std::string_view dir, std::string_view action, int32_t page_index) {
  RequireLevel()->Resize(dir, action, page_index);
  FinishPageEdit(Notifications::SizeChange);
}

void LevelDataProxy::AddPage(int32_t page_index) {
  RequireLevel()->AddPage(page_index);
  FinishPageEdit(Notifications::PageChange);
}

void LevelDataProxy::DeletePage(int32_t page_index) {
  RequireLevel()->DeletePage(page_index);
  FinishPageEdit(Notifications::PageChange);
}

void LevelDataProxy::FinishPageEdit(std::string_view notification) {
  changed_ = true;
  EditorBus::Notify(Notifications::LevelDataLoaded, level_);
  EditorBus::Notify(notification, level_);
  PushHistory();
}

}  // namespace Match3Editor
