// The geometry of a page's grid area. Cells are (column, row) from the top left; points are canvas units from the
// area's top left corner, so their y is negative.
#pragma once

#include <cstdint>

#include "platform/base/vector_int.h"
#include "platform/ui/ui_component.h"

namespace Match3Editor {

class GridConverter final : public Engine::UiComponent {
 public:
  // Sizes the area: the largest with square cells that fits into 900 by 1100.
  void ResetSize(int32_t w, int32_t h);

  int32_t Gw() const { return columns_; }
  int32_t Gh() const { return rows_; }
  int32_t CellW() const { return cell_.x; }
  // Negative, since rows run downwards.
  int32_t CellH() const { return cell_.y; }

  bool ValidGrid(int32_t x, int32_t y) const { return x >= 0 && x < columns_ && y >= 0 && y < rows_; }
  int32_t GridToIndex(int32_t x, int32_t y) const { return x + y * columns_; }
  Engine::Vector2Int Index2Grid(int32_t index) const;
  Engine::Vector2 Grid2LeftTopPoint(int32_t x, int32_t y) const;
  Engine::Vector2 Grid2CenterPoint(int32_t x, int32_t y) const;
  Engine::Vector2 Index2LeftTopPoint(int32_t index) const;
  Engine::Vector2 Index2CenterPoint(int32_t index) const;
  // It may lie outside the grid, and always does while the area has no size.
  Engine::Vector2Int ScreenToGrid(Engine::Vector2 screen_point) const;

 private:
  void OnCreate() override { OnRectChanged(); }
  void OnRectChanged() override;

  int32_t columns_ = 1;
  int32_t rows_ = 1;
  Engine::Vector2Int cell_;
};

}  // namespace Match3Editor
