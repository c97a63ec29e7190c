// The canvas: a scrolling column with a GridPage for each page of a level.
#pragma once

#include <optional>
#include <vector>

#include "editor/shell/grid/grid_page.h"
#include "platform/ui/controls/scroll_rect.h"
#include "platform/ui/controls/scrollbar.h"
#include "platform/ui/layout/layout_group.h"

namespace Match3Editor {

class GridView : public Engine::Component {
 public:
  // Makes new pages, so hidden layers show again.
  void Sync(const GridSyncData& data);
  // A page that is not shown is an OutOfRangeError.
  GridPage& Page(int32_t index) const { return *Engine::At(pages_, index); }
  // These act on one page; see GridPage.
  void Resize(int32_t w, int32_t h, int32_t page_index) { Page(page_index).Resize(w, h); }
  void Cleanup(int32_t page_index) { Page(page_index).Cleanup(); }
  void SetPointer(Engine::Vector2Int cell, int32_t page_index) { Page(page_index).SetPointer(cell); }
  void AddElement(std::string_view layer, int32_t x, int32_t y, const ItemProperty& property, int32_t page_index) {
    Page(page_index).AddElement(layer, x, y, property);
  }
  void DelElement(std::string_view layer, int32_t x, int32_t y, int32_t page_index) {
    Page(page_index).DelElement(layer, x, y);
  }
  void TryRefreshAround(std::string_view layer, int32_t x, int32_t y, std::string_view element_type,
                        int32_t page_index) {
    Page(page_index).TryRefreshAround(layer, x, y, element_type);
  }

  void ToggleLayer(std::string_view layer, bool visible);
  void ToggleCoordinate(bool visible);
  void JumpToPage(int32_t index, int32_t page_count);
  // The cells of the first page.
  int32_t GetWidth() const { return Page(0).gridConverter->Gw(); }
  int32_t GetHeight() const { return Page(0).gridConverter->Gh(); }

  Engine::Ref<GridPage> pageTemp;
  Engine::Ref<Engine::ScrollRect> scrollRect;
  Engine::Ref<Engine::LayoutGroup> scrollViewContent;
  Engine::Ref<Engine::Scrollbar> scrollbar;

 private:
  // Tells the editor when scrolling brings another page into view.
  void Update() override;
  void BuildPages(const GridSyncData& data);
  void UpdateScrollView();

  std::vector<Engine::Ref<GridPage>> pages_;
  bool coordinates_shown_ = false;
  int32_t current_page_ = 0;
  std::optional<float> last_scroll_value_;
};

// The same canvas in the level list, for a level that is not open. Its pages take no input.
class GridPreview final : public GridView {
 private:
  // Its scrolling says nothing about the open level's current page.
  void Update() override {}
};

// Marks the editing window.
class EditView final : public Engine::Component {};

}  // namespace Match3Editor
