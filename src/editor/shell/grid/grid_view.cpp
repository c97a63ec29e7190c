/*
 * Rebuilds the column of pages for each snapshot and keeps the scrollbar and the current page in
 * step. Both directions use the same scale, on which 1 is the first page and 0 the last.
 * JumpToPage turns a page into a bar value, and Update turns a moved bar back into a page.
 */
#include "editor/shell/grid/grid_view.h"

#include "editor/model/state/editing_commands.h"
#include "editor/shell/grid/grid_mediators.h"
#include "editor/shell/view_objects.h"
#include "platform/base/numbers.h"

namespace Match3Editor {

using namespace Engine;

void GridView::Sync(const GridSyncData& data) {
  BuildPages(data);
  for (const Ref<GridPage> page : pages_) page->Sync(data);
  ToggleCoordinate(coordinates_shown_);
  UpdateScrollView();
}

void GridView::BuildPages(const GridSyncData& data) {
  for (const Ref<GridPage> page : std::exchange(pages_, {})) DestroyImmediate(page->GetObject());
  while (pages_.size() < data.Pages.size()) {
    const Ref<GridPage> page = ActiveCopy(pageTemp, scrollViewContent->GetTransform());
    // The page's index is the number of pages made before it. It must be set before the events are
    // bound, since they copy it.
    page->EditorInitialize(static_cast<int32_t>(pages_.size()));
    GridViewMediator::BindPageEvent(*page);
    pages_.push_back(page);
  }
}

void GridView::UpdateScrollView() {
  const bool scrolls = pages_.size() > 1;
  RectOffset padding = scrollViewContent->Padding();
  padding.Right = scrolls ? 50 : 0;
  scrollViewContent->SetPadding(padding);
  scrollRect->Vertical = scrolls;
  scrollRect->StopMovement();
  if (!scrolls) scrollViewContent->Box().SetAnchoredPosition({});
}

void GridView::ToggleLayer(std::string_view layer, bool visible) {
  for (const Ref<GridPage> page : pages_) page->ToggleLayer(layer, visible);
}

void GridView::ToggleCoordinate(bool visible) {
  coordinates_shown_ = visible;
  for (const Ref<GridPage> page : pages_) page->ToggleCoordinate(visible);
}

void GridView::JumpToPage(int32_t index, int32_t page_count) {
  // Set before the bar moves, so that Update finds the page unchanged and sends no command for a
  // jump.
  current_page_ = std::min(index, page_count - 1);
  if (page_count > 1) scrollbar->SetValue(1 - static_cast<float>(index) / static_cast<float>(page_count - 1));
}

void GridView::Update() {
  // The bar is hidden while every page is in view, and the current one is then the last that was jumped to.
  if (pages_.size() < 2 || !scrollbar->IsActive()) return last_scroll_value_.reset();
  const float value = scrollbar->Value();
  if (std::exchange(last_scroll_value_, value) == value) return;
  // With three pages, a value of 0.5 gives (1 - 0.5) * 2 = 1, the middle page. Halves go to the
  // even page: 0.75 gives 0.5 and so page 0.
  const int32_t page = ToInt(RoundHalfToEven((1 - value) * static_cast<float>(pages_.size() - 1)));
  if (std::exchange(current_page_, page) != page) EditorBus::Notify<ScrollToPageCommand>(page);
}

}  // namespace Match3Editor
