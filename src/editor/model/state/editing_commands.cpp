/*
 * Unpacks editing notifications and passes them to the LevelDataProxy, which holds the level and
 * does the work. Some commands only send another notification, and LEDetailCommand changes the
 * element it is handed. The proxy is looked up at each use, so the commands keep no state of their
 * own. RegisterEditingCommands makes them known to the bus.
 */
#include "editor/model/state/editing_commands.h"

#include "editor/model/editor_host.h"
#include "editor/model/state/level_data_proxy.h"
#include "editor/model/tables/element_ids.h"
#include "platform/base/numbers.h"
#include "platform/base/text.h"

namespace Match3Editor {

using namespace Engine;

namespace {

std::shared_ptr<LevelDataProxy> State() { return LevelDataProxy::Get(); }

std::vector<std::string> Words(const Notification& note) { return Text::Split(note.Body<std::string>(), ","); }

}  // namespace

void PaintOneCommand::Execute(const Notification& note) { State()->OnPaintOne(note.Body<PaintArgs>()); }

void BatchPaintBeginCommand::Execute(const Notification&) { State()->OnPaintBatchBegin(); }

void BatchPaintStepCommand::Execute(const Notification& note) { State()->OnBatchPaintStep(note.Body<PaintArgs>()); }

void BatchPaintEndedCommand::Execute(const Notification&) { State()->OnBatchPaintEnded(); }

void UndoCommand::Execute(const Notification&) { State()->Undo(); }

void RedoCommand::Execute(const Notification&) { State()->Redo(); }

void SelectElementCommand::Execute(const Notification& note) { State()->SetPaintElement(note.Body<ItemPtr>()); }

void EditorDeleteCommand::Execute(const Notification&) { State()->SetEraser(); }

void EditorCopyCommand::Execute(const Notification&) { State()->SetCopy(); }

void ToggleLayerCommand::Execute(const Notification& note) {
  const auto& [layer, visible] = note.Body<LayerSwitch>();
  State()->SetLayerVisible(layer, visible);
}

void LockLayerCommand::Execute(const Notification& note) {
  const auto& [layer, locked] = note.Body<LayerSwitch>();
  State()->SetLayerLock(layer, locked);
}

// Recomputes the size in place, so holders of the same pointer see the change. For an element
// other than kMowerId, facing right with hp 3 gives 4 by 1, and facing up gives 1 by 4.
void LEDetailCommand::Execute(const Notification& note) {
  ItemProperty& item = Deref(note.Body<ItemPtr>(), "the edited element");
  if (!HasDerivedSize(item.id)) return;
  // Stays empty for an element without hp that is not kMowerId, and then clears the size along its
  // direction.
  std::optional<int32_t> length;
  if (item.id == kMowerId) {
    length = 2;
  } else if (item.hp) {
    length = SaturatingAdd(*item.hp, 1);
  }
  // Horizontal directions win when both kinds are set; with no direction the size stays as it was.
  if (item.Faces(kRight) || item.Faces(kLeft)) {
    item.width = length;
    item.height = 1;
  } else if (item.Faces(kUp) || item.Faces(kDown)) {
    item.width = 1;
    item.height = length;
  }
}

void EditDropDetailCommand::Execute(const Notification& note) {
  EditorBus::Notify(Notifications::SetDropElement, note.Body<ItemPtr>());
}

void ResizeCommand::Execute(const Notification& note) {
  const auto words = Words(note);
  // Only the page is parsed here; the side and the action go on to the level as text.
  State()->ReSize(At(words, 0), At(words, 1), Parse<int32_t>(At(words, 2)));
}

void UpdatePageCommand::Execute(const Notification& note) {
  const auto words = Words(note);
  // Parsed before the action is looked at, so "add_last" needs a number as well, though it goes
  // unused.
  const auto page = Parse<int32_t>(At(words, 1));
  if (words[0] == "add") {
    State()->AddPage(page);
  } else if (words[0] == "add_last") {
    // The page count, taken as an index, is the position just after the last page.
    State()->AddPage(State()->RequireLevel()->PageCount());
  } else {
    // Taken for "sub", and for any word other than the two above.
    State()->DeletePage(page);
  }
}

void SizePanelPageChangeCommand::Execute(const Notification& note) {
  // Both notifications below draw on this one copy of the level pointer, so the index and the page
  // count refer to the same level.
  const PageInfo page{note.Body<int32_t>(), State()->RequireLevel()};
  EditorBus::Notify(Notifications::SizePanelPageChange, page);
  EditorBus::Notify(Notifications::JumpToPage, IntPair(page.index, page.data->PageCount()));
}

void ScrollToPageCommand::Execute(const Notification& note) {
  EditorBus::Notify(Notifications::ScrollToPage, PageInfo{note.Body<int32_t>(), State()->LevelMeta()});
}

void ToggleCoordinateCommand::Execute(const Notification& note) {
  EditorBus::Notify(Notifications::ToggleCoordinate, note.Body<bool>());
}

void EnterLevelCommand::Execute(const Notification& note) { State()->LoadLevel(note.Body<int32_t>()); }

void CreateLevelCommand::Execute(const Notification& note) { State()->CreateLevel(note.Body<int32_t>()); }

void CopyLevelCommand::Execute(const Notification& note) {
  const auto [from_id, to_id] = note.Body<IntPair>();
  State()->CopyLevel(from_id, to_id);
}

void SaveLevelCommand::Execute(const Notification&) { State()->SaveLevel(); }

void SelectLevelListItemCommand::Execute(const Notification& note) { State()->LoadPreviewLevel(note.Body<int32_t>()); }

void OnLevelConfigChangeCommand::Execute(const Notification&) { State()->OnLevelConfigChange(); }

void OnTestLevelCommand::Execute(const Notification& note) {
  EditorHost::Current()->TestLevel(note.BodyOr(State()->CurrentLevelId()));
}

// A new command has to be added to this list as well as declared in the header.
void RegisterEditingCommands() {
  EditorBus::RegisterCommand<
      PaintOneCommand, BatchPaintBeginCommand, BatchPaintStepCommand, BatchPaintEndedCommand, UndoCommand, RedoCommand,
      SelectElementCommand, EditorDeleteCommand, EditorCopyCommand, ToggleLayerCommand, LockLayerCommand,
      LEDetailCommand, EditDropDetailCommand, ResizeCommand, UpdatePageCommand, SizePanelPageChangeCommand,
      ScrollToPageCommand, ToggleCoordinateCommand, EnterLevelCommand, CreateLevelCommand, CopyLevelCommand,
      SaveLevelCommand, SelectLevelListItemCommand, OnLevelConfigChangeCommand, OnTestLevelCommand>();
}

}  // namespace Match3Editor
