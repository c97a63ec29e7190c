/*
 * Lets the user pick, add, delete and resize pages. Each panel holds its own page index, and edits
 * leave as commands on the bus that carry it. Calls from outside set the index again when the
 * level or the page changes, and it is clamped to the pages that exist before it is shown.
 */
#include "editor/shell/tools/page_panels.h"

#include <algorithm>

#include "editor/model/state/editing_commands.h"
#include "editor/model/state/level_data_proxy.h"
#include "editor/shell/services.h"

namespace Match3Editor {

using namespace Engine;

int32_t PagePanelBase::PageCount() {
  const LevelPtr level = LevelDataProxy::Get()->LevelMeta();
  return level ? level->PageCount() : 0;
}

void PagePanelBase::OnCreate() { pageEdit->numberEditor->onEditFinish = Bind<&PagePanelBase::OnEditFinish>(this); }

void PagePanelBase::ShowPageIndex() const { pageEdit->SetNumber(page_index_, 0, std::max(PageCount() - 1, 0)); }

// With three pages and the last one selected, deleting it leaves two, so index 2 becomes 1.
// Without pages the index is 0.
void PagePanelBase::ClampPageIndex() { page_index_ = std::clamp(page_index_, 0, std::max(PageCount() - 1, 0)); }

void PagePanelBase::OnEditFinish(int32_t page_index) {
  page_index_ = page_index;
  EditorBus::Notify<SizePanelPageChangeCommand>(page_index);
}

void LEPagePanel::ModifyPageAdd(const std::string& dir) {
  // The command's body is the direction and the page index in one string, split by a comma.
  EditorBus::Notify<UpdatePageCommand>(Format("{0},{1}", dir, page_index_));
  OnPageChange();
}

void LEPagePanel::ModifyPageSub(const std::string& dir) {
  if (PageCount() <= 1) return Services::ShowToast("Can't delete last page");
  EditorBus::Notify<UpdatePageCommand>(Format("{0},{1}", dir, page_index_));
  // Clamps the index to the pages that are left, so it has to come before the notification below,
  // which sends that index out.
  OnPageChange();
  EditorBus::Notify<SizePanelPageChangeCommand>(page_index_);
}

void LEPagePanel::OnPageChange() {
  ClampPageIndex();
  textSize->SetText(Format("PageCount: {0}", PageCount()));
  ShowPageIndex();
}

void LEPagePanel::OnScrollToPage(int32_t page_index) {
  page_index_ = page_index;
  OnPageChange();
}

void LESizePanel::ModifySize(const std::string& dir) {
  EditorBus::Notify<ResizeCommand>(Format("{0},{1}", dir, page_index_));
}

void LESizePanel::OnSizeChange(const LevelPtr& meta, int32_t index) {
  using namespace LEGlobal;
  if (!meta) return;
  // A negative index means to stay on the current page. The count comes from the level passed in,
  // and the index is clamped because that level may have fewer pages.
  page_index_ = std::clamp(index < 0 ? page_index_ : index, 0, std::max(meta->PageCount() - 1, 0));
  ShowPageIndex();
  if (meta->pages.empty()) {
    textSize->SetText("");
    return EnableButtons({});
  }
  const int32_t columns = meta->Page(page_index_).Columns(), rows = meta->Page(page_index_).Rows();
  textSize->SetText(Format("{0}x{1}", columns, rows));
  const int32_t most_rows = meta->IsOrderLevel() ? ORDER_GRID_HEIGHT : GRID_ROW_MAX;
  // At a limit only the button that would pass it is off: with rows equal to most_rows, none can
  // be added but one can still be dropped.
  EnableButtons({.add_row = rows < most_rows,
                 .drop_row = GRID_ROW_MIN < rows,
                 .add_column = columns < GRID_COL_MAX,
                 .drop_column = GRID_COL_MIN < columns});
}

// Matches buttons to flags purely by their order among the children, hidden ones included. Moving
// a button in the scene, or adding one before the eighth, shifts the flags onto the wrong buttons.
void LESizePanel::EnableButtons(Allowed allowed) const {
  const auto [add_row, drop_row, add_column, drop_column] = allowed;
  const auto buttons = GetComponentsInChildren<Button>(true);
  size_t next = 0;
  // Each flag appears twice, in mirrored order: when no row can be added, the first and fourth
  // buttons are off.
  for (bool enabled : {add_row, drop_row, drop_row, add_row, add_column, drop_column, drop_column, add_column}) {
    At(buttons, next++)->SetInteractable(enabled);
  }
}

}  // namespace Match3Editor
