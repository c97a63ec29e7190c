/*
 * Lays children out in lines that wrap when the width runs out. The horizontal pass breaks them
 * into rows_, and the vertical measure and pass read those rows, so the width must be settled
 * first. Rows hold indices into LayoutChildren(), which must not change in between.
 */
#include "platform/ui/layout/flow_layout_group.h"

#include <algorithm>

namespace Engine {

float FlowLayoutGroup::SizeOfChild(size_t index, int32_t axis) const {
  RectTransform& child = *LayoutChildren()[index];
  const float preferred = LayoutSizeOf(child, axis).preferred;
  // A child that asks for nothing keeps its present size.
  return preferred > 0 ? preferred : child.Size()[axis];
}

float FlowLayoutGroup::HeightOf(const Row& row) const {
  float height = 0;
  for (size_t i = row.first; i < row.end; ++i) height = std::max(height, SizeOfChild(i, 1));
  return height;
}

LayoutSize FlowLayoutGroup::MeasureChildren(int32_t axis) {
  const float padding = Padding().Along(axis);
  float total = 0;
  if (axis == 1) {
    // Only the first row starts at child 0, so spacing is counted between rows.
    for (const Row& row : rows_) total += HeightOf(row) + (row.first > 0 ? spacing_.y : 0);
    return {total + padding, total + padding};
  }
  rows_.clear();
  float widest = 0;
  for (size_t i = 0; i < LayoutChildren().size(); ++i) {
    const float width = SizeOfChild(i, 0);
    widest = std::max(widest, width);
    total += width + (i > 0 ? spacing_.x : 0);
  }
  // At least the widest child must fit; preferably all stand in one row. Widths 40 and 60 with
  // spacing 10 give 60 and 110, plus padding.
  return {widest + padding, total + padding};
}

void FlowLayoutGroup::SetLayoutHorizontal() {
  // The small allowance keeps rounding from wrapping a row that fits exactly.
  const float room = InnerSize(0) + 0.001f;
  rows_.clear();
  for (size_t i = 0; i < LayoutChildren().size(); ++i) {
    const float width = SizeOfChild(i, 0);
    // A child wider than the room still gets a row of its own. With room 100 and spacing 10,
    // widths 40 and 50 share a row, and a following 30 starts the next.
    if (rows_.empty() || rows_.back().width + spacing_.x + width > room) {
      rows_.push_back({i, i + 1, width});
    } else {
      rows_.back().end = i + 1;
      rows_.back().width += spacing_.x + width;
    }
  }
  for (const Row& row : rows_) {
    // Rows are aligned one by one, each by its own width.
    float x = StartOffset(0, row.width);
    for (size_t i = row.first; i < row.end; ++i) {
      const float width = SizeOfChild(i, 0);
      PlaceChild(*LayoutChildren()[i], 0, x, width);
      x += width + spacing_.x;
    }
  }
}

void FlowLayoutGroup::SetLayoutVertical() {
  float y = StartOffset(1, SizeOnAxis(1).preferred - Padding().Along(1));
  for (const Row& row : rows_) {
    const float row_height = HeightOf(row);
    for (size_t i = row.first; i < row.end; ++i) {
      const float height = SizeOfChild(i, 1);
      // Shorter children are aligned within their row: 30 in a row of 50 at alignment 0.5 starts
      // 10 further on.
      PlaceChild(*LayoutChildren()[i], 1, y + (row_height - height) * AlignmentOnAxis(ChildAlignment(), 1), height);
    }
    y += row_height + spacing_.y;
  }
}

}  // namespace Engine
