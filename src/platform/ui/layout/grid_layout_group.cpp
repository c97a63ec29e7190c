/*
 * Lays children out in equal cells, in three steps that share the child list and the cell counts.
 * Measuring turns the number of children into a size, the horizontal pass gives each child its
 * cell size, and the vertical pass places them on both axes. The flexible row count depends on the
 * group's width, so that width must be settled before the height is measured.
 */
#include "platform/ui/layout/grid_layout_group.h"

#include <cmath>

namespace Engine {

int32_t GridLayoutGroup::LinesFor(int32_t per_line) const {
  // Rounds up by the remainder: 7 children at 3 a line make 3 lines. Adding per_line first would
  // overflow for the INT32_MAX that CellCounts can return.
  const auto count = static_cast<int32_t>(LayoutChildren().size());
  return count / per_line + (count % per_line != 0 ? 1 : 0);
}

float GridLayoutGroup::Extent(int32_t axis, int32_t count) const {
  return count > 0 ? count * cell_size_[axis] + (count - 1) * spacing_[axis] : 0;
}

GridLayoutGroup::Cell GridLayoutGroup::CellCounts() {
  const int32_t lines = std::max(LinesFor(constraint_count_), 1);
  if (constraint_ == GridConstraint::FixedColumnCount) return {constraint_count_, lines};
  if (constraint_ == GridConstraint::FixedRowCount) return {lines, constraint_count_};
  const auto fitting = [&](int32_t axis) {
    const float pitch = cell_size_[axis] + spacing_[axis];
    if (pitch <= 0) return INT32_MAX;
    // A row of n cells has n - 1 gaps, so one gap is added to the room: 320 inside, cells of 100
    // and gaps of 10 give 330 / 110 = 3. The small addition absorbs rounding.
    const float count = std::floor((InnerSize(axis) + spacing_[axis] + 0.001f) / pitch);
    return count >= 1 && count < 0x1p31f ? static_cast<int32_t>(count) : 1;
  };
  return {fitting(0), fitting(1)};
}

LayoutSize GridLayoutGroup::MeasureChildren(int32_t axis) {
  const auto room = [&](int32_t cells) { return Extent(axis, cells) + Padding().Along(axis); };
  // The width is still open here, so a nearly square grid is preferred: 10 children ask for 4
  // columns.
  if (constraint_ == GridConstraint::Flexible && axis == 0) {
    return {room(1), room(static_cast<int32_t>(std::ceil(std::sqrt(LayoutChildren().size()))))};
  }
  const bool fixed = constraint_ == (axis == 0 ? GridConstraint::FixedColumnCount : GridConstraint::FixedRowCount);
  const float size = room(fixed ? constraint_count_ : LinesFor(CellCounts()[1 - axis]));
  return {size, size};
}

void GridLayoutGroup::SetLayoutHorizontal() {
  for (const auto& child : LayoutChildren()) {
    if (!child) continue;
    RectTransform::Shape shape = child->GetShape();
    shape.anchor_min = shape.anchor_max = {0, 1};
    shape.size_delta = cell_size_;
    child->SetShape(shape);
  }
}

void GridLayoutGroup::SetLayoutVertical() {
  const auto count = static_cast<int32_t>(LayoutChildren().size());
  if (count == 0) return;
  const int32_t along = start_axis_ == GridAxis::Horizontal ? 0 : 1;
  Cell used, cell;
  // Capacity beyond the children is dropped, so that alignment works on the cells in use.
  used[along] = std::min(CellCounts()[along], count);
  used[1 - along] = LinesFor(used[along]);
  for (int32_t i = 0; i < count; ++i) {
    cell[along] = i % used[along];
    cell[1 - along] = i / used[along];
    if (const auto& child = LayoutChildren()[i]) PlaceInCell(*child, cell, used);
  }
}

void GridLayoutGroup::PlaceInCell(RectTransform& child, Cell cell, Cell used, Vector2 shift) {
  for (int32_t axis : {0, 1}) {
    // Bit 0 of the corner means right and bit 1 means lower, matching the axis numbers.
    const bool mirrored = (static_cast<int32_t>(start_corner_) >> axis & 1) != 0;
    const int32_t index = mirrored ? used[axis] - 1 - cell[axis] : cell[axis];
    const float start = StartOffset(axis, Extent(axis, used[axis])) + shift[axis];
    PlaceChild(child, axis, start + (cell_size_[axis] + spacing_[axis]) * index, cell_size_[axis]);
  }
}

}  // namespace Engine
