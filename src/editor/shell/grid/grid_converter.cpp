/*
 * Converts between cell indices, cells, canvas points and screen points for a grid area. ResetSize
 * fits the area into the box, and OnRectChanged derives from it the whole-number cell size that
 * the point conversions use.
 */
#include "editor/shell/grid/grid_converter.h"

#include <cmath>

#include "editor/model/level/grid.h"
#include "platform/base/errors.h"
#include "platform/base/numbers.h"
#include "platform/ui/screen_projection.h"

namespace Match3Editor {

using namespace Engine;

namespace {

constexpr int32_t kBoxWidth = 900;
constexpr int32_t kBoxHeight = 1100;

int32_t Floor(float value) { return ToInt(std::floor(value)); }

}  // namespace

void GridConverter::ResetSize(int32_t w, int32_t h) {
  const bool is_empty = CheckGridSize(w, h) == 0;
  columns_ = w;
  rows_ = h;
  if (is_empty) {
    Box().SetSizeDelta({});
  } else if (w * kBoxHeight > h * kBoxWidth) {
    // Too wide for the box, so the width decides: 9 by 9 cells give 900 by 900.
    Box().SetSizeDelta({kBoxWidth, static_cast<float>(h * kBoxWidth) / w});
  } else {
    // The height decides: 9 by 12 cells give 825 by 1100.
    Box().SetSizeDelta({static_cast<float>(w * kBoxHeight) / h, kBoxHeight});
  }
  // Needed even if the size stays the same: 9 by 9 and 10 by 10 both fill 900 by 900, but their
  // cells measure 100 and 90.
  OnRectChanged();
}

void GridConverter::OnRectChanged() {
  const Vector2 size = Box().Size();
  // The height is floored before it is negated, so cells stay square: 91.67 gives 91 and -91, not
  // -92.
  cell_ = columns_ > 0 && rows_ > 0 ? Vector2Int{Floor(size.x / columns_), -Floor(Mathf::Abs(size.y) / rows_)}
                                    : Vector2Int{};
}

Vector2Int GridConverter::Index2Grid(int32_t index) const {
  if (columns_ == 0) throw InvalidOperationError("the grid has no cells");
  // With 9 columns, index 12 is column 3 of row 1.
  return {index % columns_, index / columns_};
}

Vector2 GridConverter::Grid2LeftTopPoint(int32_t x, int32_t y) const {
  return {static_cast<float>(x) * cell_.x, static_cast<float>(y) * cell_.y};
}

Vector2 GridConverter::Grid2CenterPoint(int32_t x, int32_t y) const {
  const Vector2Int half{cell_.x / 2, cell_.y / 2};
  return Grid2LeftTopPoint(x, y) + Vector2{static_cast<float>(half.x), static_cast<float>(half.y)};
}

Vector2 GridConverter::Index2LeftTopPoint(int32_t index) const {
  const Vector2Int cell = Index2Grid(index);
  return Grid2LeftTopPoint(cell.x, cell.y);
}

Vector2 GridConverter::Index2CenterPoint(int32_t index) const {
  const Vector2Int cell = Index2Grid(index);
  return Grid2CenterPoint(cell.x, cell.y);
}

Vector2Int GridConverter::ScreenToGrid(Vector2 screen_point) const {
  const std::optional<Vector2> local = ScreenProjection::Of(Box()).ToLocal(Box(), screen_point);
  if (!local || cell_.x == 0 || cell_.y == 0) return {-1, -1};
  const Rect area = Box().Rect();
  // Measured from the top edge, y is negative inside the area, and so is the cell height: 250
  // below the top with cells of 100 is row 2. Floor gives -1 for a point just left of the area,
  // where truncation would give column 0.
  return {Floor((local->x - area.x) / cell_.x), Floor((local->y - area.y - area.height) / cell_.y)};
}

}  // namespace Match3Editor
