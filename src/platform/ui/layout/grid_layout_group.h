// Children in equal cells, line by line.
#pragma once

#include <algorithm>

#include "platform/ui/layout/layout_group.h"

namespace Engine {

enum class GridCorner : int32_t { UpperLeft, UpperRight, LowerLeft, LowerRight };
LUMO_ENUM_NAMES(GridCorner, UpperLeft, UpperRight, LowerLeft, LowerRight)

enum class GridAxis : int32_t { Horizontal, Vertical };
LUMO_ENUM_NAMES(GridAxis, Horizontal, Vertical)

enum class GridConstraint : int32_t { Flexible, FixedColumnCount, FixedRowCount };
LUMO_ENUM_NAMES(GridConstraint, Flexible, FixedColumnCount, FixedRowCount)

class GridLayoutGroup : public LayoutGroup {
 public:
  GridCorner StartCorner() const { return start_corner_; }
  void SetStartCorner(GridCorner corner) { SetProperty(start_corner_, corner); }
  // Horizontal: the lines are rows.
  GridAxis StartAxis() const { return start_axis_; }
  void SetStartAxis(GridAxis axis) { SetProperty(start_axis_, axis); }
  Vector2 CellSize() const { return cell_size_; }
  void SetCellSize(Vector2 size) { SetProperty(cell_size_, size); }
  Vector2 Spacing() const { return spacing_; }
  void SetSpacing(Vector2 spacing) { SetProperty(spacing_, spacing); }
  GridConstraint Constraint() const { return constraint_; }
  void SetConstraint(GridConstraint constraint) { SetProperty(constraint_, constraint); }
  int32_t ConstraintCount() const { return constraint_count_; }
  void SetConstraintCount(int32_t count) { SetProperty(constraint_count_, std::max(count, 1)); }

  // The first only gives the children the cell size; the second places them on both axes.
  void SetLayoutHorizontal() override;
  void SetLayoutVertical() override;

 protected:
  using Cell = std::array<int32_t, 2>;  // Column and row, or a count of each.

  LayoutSize MeasureChildren(int32_t axis) override;
  // How many columns and rows the constraint, or else the rectangle, has room for: at least one of each.
  Cell CellCounts();
  // The size of `count` cells with the gaps between them.
  float Extent(int32_t axis, int32_t count) const;
  // Places a child in a cell, counted from the start corner, of an aligned grid of `used` cells.
  void PlaceInCell(RectTransform& child, Cell cell, Cell used, Vector2 shift = {});

 private:
  int32_t LinesFor(int32_t per_line) const;

  GridCorner start_corner_ = GridCorner::UpperLeft;
  GridAxis start_axis_ = GridAxis::Horizontal;
  Vector2 cell_size_{100, 100};
  Vector2 spacing_;
  GridConstraint constraint_ = GridConstraint::Flexible;
  int32_t constraint_count_ = 2;
};

}  // namespace Engine
