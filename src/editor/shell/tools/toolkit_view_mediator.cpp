/*
 * Translates between the bus and the palette: notifications update the view's buttons and markers,
 * and clicks become commands. It also keeps what a test run needs, namely three switches and the
 * chosen curve with the level it belongs to. These are only stored when they change and are read
 * when the test button is pressed.
 */
#include "editor/shell/tools/toolkit_view_mediator.h"

#include "editor/model/state/editing_commands.h"
#include "editor/model/state/level_data_proxy.h"
#include "editor/shell/services.h"
#include "platform/base/log.h"
#include "platform/base/text.h"

namespace Match3Editor {

using namespace Engine;

void ToolkitViewMediator::OnRegister() { view_->ItemClick.Add(Bind<&ToolkitViewMediator::OnItemClick>(this)); }

std::vector<std::string_view> ToolkitViewMediator::NotificationInterests() const {
  using namespace Notifications;
  // HandleNotification tells these names apart. One added here without a branch of its own falls
  // into the last one and clears the copied marker.
  return {LevelDataLoaded,       HistoryChanged,       CopyCell,          SetElement, LevelChange, LevelReset,
          ElementPropertyChange, UseStepEnableChanged, LevelConfigChanged};
}

void ToolkitViewMediator::HandleNotification(const Notification& note) {
  using namespace Notifications;
  const std::string& name = note.Name();
  if (name == LevelDataLoaded) {
    view_->SetUndoButtonEnable(false);
    view_->SetRedoButtonEnable(false);
  } else if (name == HistoryChanged) {
    const auto [undo_steps, redo_steps] = note.Body<IntPair>();
    view_->SetUndoButtonEnable(undo_steps > 0);
    view_->SetRedoButtonEnable(redo_steps > 0);
    // The steps may have changed the number of spawns, so the palette's spawn point is fitted
    // again.
    FitSpawnPoint();
  } else if (name == LevelConfigChanged) {
    FitSpawnPoint();
  } else if (name == ElementPropertyChange) {
    view_->OnItemPropertyChanged(note.Body<ItemPtr>());
  } else if (name == UseStepEnableChanged) {
    // Copied by value, so later changes to the sender's record do not reach a test run.
    curve_ = Deref(note.Body<std::shared_ptr<UseStepData>>(), "the chosen curve");
    curve_level_ = LevelDataProxy::Get()->CurrentLevelId();
    view_->SetUseStepEnable(curve_);
  } else {
    // A curve chosen for level 12 survives a LevelChange while 12 is still open, and is dropped
    // once another level is.
    if (name == LevelChange && curve_level_ != LevelDataProxy::Get()->CurrentLevelId()) ForgetCurve();
    // Only CopyCell lights the marker; SetElement, LevelChange and LevelReset put it out.
    view_->SetCopied(name == CopyCell);
  }
}

void ToolkitViewMediator::FitSpawnPoint() {
  view_->FitSpawnPoint(static_cast<int32_t>(LevelDataProxy::Get()->RequireLevel()->config->spawnConfigs.size()));
}

void ToolkitViewMediator::ForgetCurve() {
  curve_ = {};
  view_->SetUseStepEnable(curve_);
  // Without notification, because OnV4ToggleChange would otherwise open the curve panel.
  V4Toggle->SetIsOnWithoutNotify(false);
}

void ToolkitViewMediator::OnItemClick(Ref<SceneObject>, const ItemPtr& property) {
  Log::Info(Format("/> select element id({0})", property->id));
  EditorBus::Notify<SelectElementCommand>(property);
  view_->OnSelectedChanged(property->id);
}

void ToolkitViewMediator::OnEraseButtonClicked() {
  EditorBus::Notify<EditorDeleteCommand>();
  view_->OnSelectedChanged(LevelDataProxy::ERASER_ID);
}

void ToolkitViewMediator::OnCopyButtonClicked() {
  EditorBus::Notify<EditorCopyCommand>();
  EditorBus::Notify(Notifications::ToggleAllSideBarOff);
  // Choosing the brush copies nothing yet. The marker waits for CopyCell.
  view_->SetCopied(false);
  view_->OnSelectedChanged(LevelDataProxy::COPY_ID);
}

void ToolkitViewMediator::OnUndoButtonClicked() {
  EditorBus::Notify<UndoCommand>();
  view_->SetRedoButtonEnable(true);
}

void ToolkitViewMediator::OnRedoButtonClicked() { EditorBus::Notify<RedoCommand>(); }

void ToolkitViewMediator::OnSaveLevelButtonClicked() {
  try {
    EditorBus::Notify<SaveLevelCommand>();
  } catch (const Error& error) {
    Services::ShowError("The level has not been saved: " + error.Message());
    // Passed on after the message, so that OnTestLevelButtonClicked stops here and does not test a
    // level that was not saved.
    throw;
  }
}

void ToolkitViewMediator::OnTestLevelButtonClicked() {
  const auto state = LevelDataProxy::Get();
  if (const auto problems = state->RequireLevel()->CheckLevel(); !problems.empty())
    Log::Info(Text::Join(",", problems));
  OnSaveLevelButtonClicked();
  // With the toggle off, a default record takes the curve's place, while the choice itself is kept
  // for the next time it is on.
  const UseStepData curve = V4Toggle->IsOn() ? curve_ : UseStepData();
  LevelEditor::OnTestLevel(state->CurrentLevelId(), maximum_prop_, super_color_ball_, super_bomb_, curve.currStepOffset,
                           curve.prograss);
}

void ToolkitViewMediator::OnCoordinateToggleChange(bool on) { EditorBus::Notify<ToggleCoordinateCommand>(on); }

void ToolkitViewMediator::OnV4ToggleChange(bool) { EditorBus::Notify(Notifications::OpenV4Panel); }

}  // namespace Match3Editor
