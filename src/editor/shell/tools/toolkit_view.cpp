/*
 * Builds the palette from the element table and keeps one map from brush id to control, in which
 * the eraser and the copy brush stand beside the elements. That map places the selection frame and
 * finds the entry to refresh when a record changes. A click on an entry leaves through ItemClick,
 * and the frame moves only when OnSelectedChanged is called. The tool bar's buttons run as
 * coroutines that wait for a dialog before they act on the open level.
 */
#include "editor/shell/tools/toolkit_view.h"

#include "editor/model/state/editing_commands.h"
#include "editor/model/state/level_data_proxy.h"
#include "editor/model/tables/markers.h"
#include "editor/model/tables/tables.h"
#include "editor/remote/feedback.h"
#include "editor/remote/levels/foreign_levels.h"
#include "editor/shell/dialogs/dialogs.h"
#include "editor/shell/services.h"
#include "platform/motion/tween/tween_engine.h"

namespace Match3Editor {

using namespace Engine;

void ToolkitView::OnEditorInitialize() {
  brush_controls_[LevelDataProxy::ERASER_ID] = eraseButton->Box();
  brush_controls_[LevelDataProxy::COPY_ID] = copyButton->Box();
  // Empties the container before any group is made, since the separators below are placed by child
  // position.
  DestroyChildren(*itemContainer);

  OrderedSet<std::string> listed;
  for (const ElementRow& row : Tables::ItemList()) {
    // A row with a negative layer is skipped before its category is noted, so it does not use up
    // the category's one entry. Later rows of a listed category get no control, and EntryOf finds
    // nothing for their ids.
    if (row->Layer < 0 || !listed.Add(row->Category.empty() ? row->Name : row->Category)) continue;
    AddEntry(row->Id, row->EditCategory.empty() ? "Default" : row->EditCategory);
  }
  // Works from the back, so that an inserted separator does not shift the positions still to come.
  // With groups A, B and C it first puts one at 2, before C, and then one at 1, before B.
  for (int32_t position = itemContainer->ChildCount() - 1; position >= 1; --position) {
    ActiveCopy(templateSeperator, itemContainer)->GetTransform().SetSiblingIndex(position);
  }
  StartSelectionFrame();
}

Ref<ToolkitGroup> ToolkitView::GetOrNewGroup(const std::string& name) {
  if (const auto known = groups_.GetOr(name)) return known;
  const Ref<ToolkitGroup> group = groups_[name] = ActiveCopy(templateGroup, itemContainer);
  group->SetName(name);
  // Every level needs the markers of this group, which would otherwise come last.
  if (name == "Flag") group->GetTransform().SetSiblingIndex(1);
  return group;
}

void ToolkitView::AddEntry(int32_t id, const std::string& group) {
  const Ref<GridItem> entry = ActiveCopy(templateItem, GetOrNewGroup(group)->groupRoot);
  const ItemPtr property = Tables::GetItemDefaultProperty(id);
  entry->GetObject().SetName(Tables::GetElementNameById(id));
  // The control is filed under the element's id, which is how the frame and EntryOf find it again.
  brush_controls_[id] = BoxOf(entry);
  entry->Reset();
  entry->SetProperty(property);
  // The callback holds the record given to SetProperty, and OnItemPropertyChanged compares by that
  // identity.
  entry->UseButton(Guarded(this, [this, entry, property] { ItemClick.Invoke(entry->GetObject(), property); }));
}

void ToolkitView::StartSelectionFrame() {
  TweenEngine& tweens = TweenEngine::A();
  const Ref<Graphic> frame = selTransform->GetComponent<Graphic>();
  tweens.NewSequence()
      .Append(tweens.Fade(frame, 0.7f, 0.25f))
      .Append(tweens.Fade(frame, 0.9f, 0.25f))
      .SetLoops(-1)
      .SetTarget(frame);
  // The wait gives the palette its layout. It counts as a move, so that an earlier choice cancels it.
  frame_move_ = tweens.Rotate(Ref<Transform>(selTransform), Vector3{}, 1).OnComplete(Guarded(this, [this] {
    // Moves only the frame: ItemClick is not raised, so no brush is selected from here.
    OnSelectedChanged(1);
  }));
}

void ToolkitView::OnSelectedChanged(int32_t id) {
  const Ref<RectTransform> control = brush_controls_.GetOr(id);
  // An id without a control leaves the frame, and a move under way, as they are.
  if (!control) return;
  const Ref<Transform> frame = selTransform;
  // The frame travels as a child of the whole view, since the old and the new control may lie in
  // different groups.
  frame->SetParent(GetTransform());
  selTransform->SetSizeDelta(control->Size());
  SetShown(frame, true);
  frame_move_.Kill();
  frame_move_ = TweenEngine::A().Move(frame, control->Position(), 0.1f).OnComplete([frame, control] {
    // Beside the control, it scrolls with it.
    frame->SetParent(control->Parent());
    // Set again from the control's present position, which may have changed by scrolling during
    // the move.
    frame->SetPosition(control->Position());
  });
}

Ref<GridItem> ToolkitView::EntryOf(int32_t id) const {
  const Ref<RectTransform> control = brush_controls_.GetOr(id);
  return control ? control->GetComponent<GridItem>() : nullptr;
}

void ToolkitView::FitSpawnPoint(int32_t spawns) {
  const Ref<GridItem> entry = EntryOf(kSpawnPointId);
  // Only ever lowers the number: with 4 spawns a 6 becomes 4, while a 2 stays 2 and is not raised
  // for a level with more.
  if (!entry || entry->property->spawn <= spawns) return;
  entry->property->spawn = spawns;
  entry->SetProperty(entry->property);
}

void ToolkitView::OnItemPropertyChanged(const ItemPtr& property) {
  const Ref<GridItem> entry = EntryOf(Deref(property, "the changed element").id);
  // An entry shows what it paints, and not a spawn item or a copied cell of the same element.
  if (entry && entry->property == property) entry->SetProperty(property);
}

void ToolkitView::LateUpdate() { modifiedMarker->SetActive(LevelDataProxy::Get()->HasChange()); }

Task<> ToolkitView::OnButtonClicked_Close() {
  const auto state = LevelDataProxy::Get();
  if (!co_await LevelEditor::MayDropEdits()) co_return;
  // HasChange is read after the wait, so it tells how the question was settled. The preview is
  // sent only for an open level without unsaved edits.
  if (!state->HasChange() && state->LevelMeta()) EditorBus::Notify(Notifications::LevelDataPreview, state->LevelMeta());
  // Once it has edited a spawn item, the property editor lies above every window.
  EditorBus::Notify(Notifications::ToggleAllSideBarOff);
  Services::ShowView<UINode>("LELevelListPanel");
}

Task<> ToolkitView::OnButtonClicked_Config() {
  const auto config = LevelDataProxy::Get()->RequireLevel()->config;
  const std::string answer = co_await Services::FindPanel<ConfigEditor>()->EditConfig(config);
  // Any other answer sends no command.
  if (answer == "SAVE") EditorBus::Notify<OnLevelConfigChangeCommand>();
}

Task<> ToolkitView::OnButtonClicked_Delete() {
  // The proxy is fetched after the answer, so the reset applies to the level that is open then.
  if (co_await LEAlertView::Popup("Remove all elements ??") == LEAlertView::kOk) LevelDataProxy::Get()->ResetLevel();
}

Task<> ToolkitView::OnButtonClicked_Import() {
  // Lives in the coroutine's frame, so it is held across the waits and released on every way out,
  // an exception included.
  const WaitingHold waiting;
  const auto import = std::make_shared<ViewOperations::ImportForeignLevelOperation>();
  co_await import->Invoke([](std::string title, std::string number) {
    return LEInputView::Popup(std::move(title), std::move(number), InputContentType::IntegerNumber);
  });
  // Success and failure are asked separately: an import that ends as neither shows no toast.
  if (import->IsSuccess()) Services::ShowToast("Import QL Lv." + import->ImportId() + " success");
  if (import->IsFailure()) Services::ShowToast("Load QL Lv." + import->ImportId() + " error, " + import->Error());
}

}  // namespace Match3Editor
