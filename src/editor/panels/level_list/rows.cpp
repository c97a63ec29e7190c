// LELevelListPanel: the rows and the selection.
#include <algorithm>

#include "editor/model/state/editing_commands.h"
#include "editor/model/state/level_data_proxy.h"
#include "editor/panels/level_list/le_level_list_panel.h"
#include "editor/remote/feedback.h"
#include "editor/remote/levels/level_repo.h"
#include "editor/shell/services.h"
#include "editor/shell/view_objects.h"
#include "editor/shell/widgets/level_item_view.h"
#include "platform/base/deployment.h"
#include "platform/base/log.h"
#include "platform/base/numbers.h"
#include "platform/base/text.h"
#include "platform/scene/waits.h"

namespace Match3Editor {

using namespace Engine;

namespace {

constexpr float kPreviewScale = 0.8f;

bool IsManager(std::string_view name) {
  // Spaces around an entry do not matter, but the name itself must match exactly. Without the
  // setting nobody is a manager.
  const auto managers = Text::Split(Deployment::TryString("editor.managers").value_or(""), ",", Text::Empties::Drop);
  return std::ranges::any_of(managers, [&](const std::string& manager) { return Text::Trim(manager) == name; });
}

}  // namespace

void LELevelListPanel::OnCreate() {
  // These need the server and start disabled. ShowSelection later sets pullBtn for each selected
  // level.
  for (const Ref<Button> button : {pullAllBtn, pushBtn, pullBtn}) button->SetInteractable(false);
  ShowSelection();
  Shown.Add(Bind<&LELevelListPanel::OnShown>(this));
  levelInputField->Submitted.Add(Guarded(this, [this](const std::string&) { OnGoBtnClicked(); }));
  // The list starts empty and gets its real count from UpdateListView after the first merge.
  listView->Initialize(0, Bind<&LELevelListPanel::ProvideItem>(this));
}

// The local versions are read by the start command, which follows the editor's initialisation in the same frame.
Task<> LELevelListPanel::MergeOnceStarted() {
  co_await NextFrame();
  MergeRemoteLevelList();
}

void LELevelListPanel::SetAuthor(const std::string& name) {
  managerTool->SetActive(IsManager(name));
  // Closed at each change of account, so that tools opened by a manager do not stay open for the
  // next user.
  managerPanel->SetActive(false);
  authorText->SetText(name);
}

void LELevelListPanel::MergeRemoteLevelList() {
  LevelRepo::MergeRemoteLevelList();
  UpdateListView();
  // A hidden window is not updated here, as OnShown refreshes the selection when it appears.
  if (GetObject().ActiveSelf()) ShowSelection();
}

void LELevelListPanel::UpdateListView() {
  // The count is set before the refresh, so that the shown items are redrawn against the current
  // number of rows.
  listView->SetItemCount(LevelRepo::Count());
  listView->RefreshShownItems();
}

void LELevelListPanel::UpdateItemView(const LocalLevelListingVO& row) {
  // A row out of sight has no view and needs none, since ProvideItem draws it afresh when it
  // scrolls in.
  if (const auto view = ShownItemOf(row.Id)) Draw(*view, row);
}

Ref<CellView> LELevelListPanel::ProvideItem(RecyclingList& list, int32_t index) {
  if (index < 0 || index >= LevelRepo::Count()) return nullptr;
  const Ref<CellView> item = list.NewItem("ListItem");
  const auto view = item->GetComponent<LevelItemView>();
  // A recycled cell may have served another row, so its callback, content and selection mark are
  // all set again.
  view->SetCallback(Bind<&LELevelListPanel::OnItemClick>(this));
  Draw(*view, At(LevelRepo::LocalVersionList(), index));
  return item;
}

Ref<LevelItemView> LELevelListPanel::ShownItemOf(int32_t level_id) const {
  const int32_t index = LevelRepo::IndexOf(level_id);
  const Ref<CellView> item = index >= 0 ? listView->ShownItem(index) : nullptr;
  return item ? item->GetComponent<LevelItemView>() : nullptr;
}

void LELevelListPanel::Draw(LevelItemView& view, const LocalLevelListingVO& row) const {
  view.SetLevel(row.Id, row.Author, row.Timestamp, row.Status);
  view.SetSelect(row.Id == selected_level_id_);
}

bool LELevelListPanel::NoSelect() const {
  if (selected_level_id_ < 0) Services::ShowToast("Select level first.");
  return selected_level_id_ < 0;
}

void LELevelListPanel::SelectItem(int32_t level_id) {
  // The old row must lose its mark while selected_level_id_ still names it.
  if (const auto former = ShownItemOf(selected_level_id_)) former->SetSelect(false);
  if (const auto view = ShownItemOf(level_id)) view->SetSelect(true);
  selected_level_id_ = level_id;
  // Cleared before ShowSelection, which loads the comment only while it is unedited. The other way
  // round, text typed for the former level would stay in the field and be pushed with this one.
  SetCommentChanged(false);
  ShowSelection();
}

// Whoever comes from the palette means the level on the board, and would push another one unseen.
void LELevelListPanel::OnShown() {
  managerPanel->SetActive(false);
  const auto state = LevelDataProxy::Get();
  // -1 when no level is open or the open one has no row. The present selection then stays.
  const int32_t index = state->LevelMeta() ? LevelRepo::IndexOf(state->CurrentLevelId()) : -1;
  if (index < 0 || state->CurrentLevelId() == selected_level_id_) return ShowSelection();
  SelectItem(state->CurrentLevelId());
  ScrollToRow(index);
}

void LELevelListPanel::ShowSelection() {
  const LocalLevelListingVO* row = LevelRepo::Find(selected_level_id_);
  // Its file may have been deleted.
  if (!row) selected_level_id_ = -1;
  // The next push must not bring back a comment that has been changed on the server.
  if (!comment_changed_) comment->SetTextWithoutNotify(row ? row->Comment : "");
  // Read only after the check above may have reset the selection to -1.
  const int32_t id = selected_level_id_;
  const bool any = id >= 0;
  levelText->SetText(any ? Format("Lv. {0}", id) : "Select a level");
  levelOperation->SetActive(any);
  previewView->SetActive(any);
  if (!any) return;
  // Pulling and deleting exclude each other: a level on the server can be pulled, and only one
  // that is not there can be deleted.
  const bool on_server = LevelRepo::FindRemoteVersion(id) != nullptr;
  pullBtn->SetInteractable(on_server);
  delBtn->SetInteractable(!on_server);

  // A damaged level has no preview, but can still be pulled or deleted.
  SetShown(gridPreview, true);
  // The buttons are already set by now, so an error here costs only the preview.
  try {
    EditorBus::Notify<SelectLevelListItemCommand>(id);
  } catch (const Error& error) {
    SetShown(gridPreview, false);
    return ReportError(Format("Level {0} has no preview: {1}", id, error.Message()));
  }
  // Shrinks a grid that is too wide and never enlarges one. In a parent 600 wide, a grid of 800
  // fits by 0.75 and is drawn at 0.6, while one of 500 is capped at 1 and drawn at 0.8.
  const float fit = BoxOf(gridPreview->Parent()).Rect().width / gridPreview->Rect().width;
  const float scale = kPreviewScale * std::min(1.0f, fit);
  gridPreview->SetLocalScale({scale, scale, scale});
}

void LELevelListPanel::OnItemClick(int32_t level_id) {
  if (level_id >= 0 && GetObject().ActiveSelf()) SelectItem(level_id);
}

void LELevelListPanel::FocusItem(int32_t level_id) {
  const int32_t index = LevelRepo::IndexOf(level_id);
  // An unknown id leaves both the selection and the scroll position as they were.
  if (index < 0) return Services::ShowToast("Not found");
  OnItemClick(level_id);
  listView->JumpTo(index);
}

void LELevelListPanel::SelectNeighbor(int32_t id, int32_t offset) {
  const int32_t index = LevelRepo::IndexOf(id);
  const int32_t target = index + offset;
  // The index needs its own test: for a level without a row, -1 + 1 gives 0 and would select the
  // first row.
  if (index < 0 || target < 0 || target >= LevelRepo::Count()) {
    return Services::ShowToast(offset < 0 ? "No Prev" : "No Next");
  }
  OnItemClick(At(LevelRepo::LocalVersionList(), target).Id);
  ScrollToRow(target);
}

void LELevelListPanel::ScrollToRow(int32_t index) {
  // All rows are taken to be as high as the first template. With a height of 50, a spacing of 10
  // and a viewport of 300, the lowest full position is 250. Unscrolled, row 4 lies at 240 and
  // nothing moves, while row 5 lies at 300 and is brought to 250. A row above the top edge is
  // brought to 0.
  const float height = BoxOf(At(listView->Templates, 0)).Rect().height;
  const float top = static_cast<float>(index) * (height + listView->Spacing) - listView->ScrollPosition();
  const float lowest = listView->ViewportSize() - height;
  if (top < 0 || top > lowest) listView->JumpTo(index, top < 0 ? 0 : lowest);
}

void LELevelListPanel::OnGoBtnClicked() {
  const std::optional<int32_t> id = TryParse<int32_t>(levelInputField->Text());
  id ? FocusItem(*id) : Services::ShowToast("Input Level NOT a number.");
}

void LELevelListPanel::SetCommentChanged(bool changed) {
  // The flag and its sign on the screen are changed together here, so that they cannot disagree.
  comment_changed_ = changed;
  commentChangedSignal->SetActive(changed);
}

void LELevelListPanel::OnCommentChanged() {
  // Without a selected level there is nothing that the text could belong to.
  if (selected_level_id_ >= 0) SetCommentChanged(true);
}

}  // namespace Match3Editor
