/*
 * Lays children out one after another along the main axis and each on its own across it.
 * MeasureChildren adds sizes up along the main axis and takes the largest across it; ArrangeAlong
 * then divides the real room using those stored totals, so measuring must come first.
 */
#include "platform/ui/layout/linear_layout_group.h"

#include <algorithm>
#include <cmath>

namespace Engine {

LayoutSize LinearLayoutGroup::SizeOfChild(RectTransform& child, int32_t axis) const {
  const float own = child.Size()[axis];
  // An uncontrolled child has equal minimum and preferred sizes, so it never shrinks.
  LayoutSize size = control_[axis] ? LayoutSizeOf(child, axis) : LayoutSize{own, own, 0};
  if (expand_[axis]) size.flexible = std::max(size.flexible, 1.0f);
  return size;
}

LayoutSize LinearLayoutGroup::MeasureChildren(int32_t axis) {
  const bool along = axis == main_axis_;
  const auto join = [&](float total, float part) { return along ? total + part : std::max(total, part); };
  LayoutSize total{0, 0, 0};
  for (const auto& child : LayoutChildren()) {
    const LayoutSize size = SizeOfChild(*child, axis);
    total = {join(total.min, size.min), join(total.preferred, size.preferred), join(total.flexible, size.flexible)};
  }
  // The count is unsigned, so an empty list must not reach the subtraction.
  const float gaps = along && !LayoutChildren().empty() ? spacing_ * (LayoutChildren().size() - 1) : 0;
  const float extra = gaps + Padding().Along(axis);
  return {total.min + extra, total.preferred + extra, total.flexible};
}

void LinearLayoutGroup::Arrange(int32_t axis) { axis == main_axis_ ? ArrangeAlong(axis) : ArrangeAcross(axis); }

void LinearLayoutGroup::ArrangeAlong(int32_t axis) {
  const LayoutSize total = SizeOnAxis(axis);
  const float room = Box().Size()[axis];
  const float wanted = total.preferred - total.min;
  // How far all children grow from minimum to preferred: room 250 between totals of 100 and 300
  // gives 0.75. The test avoids dividing by zero.
  const float granted = wanted > 0 ? std::clamp((room - total.min) / wanted, 0.0f, 1.0f) : 0;
  const float surplus = std::max(room - total.preferred, 0.0f);
  const float alignment = AlignmentOnAxis(ChildAlignment(), axis);

  // With any flexible weight the surplus goes into the cells, leaving nothing to align.
  float position = Padding().Before(axis) + (total.flexible > 0 ? 0 : surplus * alignment);
  const size_t count = LayoutChildren().size();
  for (size_t i = 0; i < count; ++i) {
    RectTransform& child = *LayoutChildren()[reverse_ ? count - 1 - i : i];
    const LayoutSize size = SizeOfChild(child, axis);
    // A surplus of 60 over weights 1 and 2 gives 20 and 40.
    const float share = total.flexible > 0 ? surplus * size.flexible / total.flexible : 0;
    const float cell = std::lerp(size.min, size.preferred, granted) + share;
    const float own = control_[axis] ? cell : size.preferred;
    PlaceChild(child, axis, position + (cell - own) * alignment, own);
    position += cell + spacing_;
  }
}

void LinearLayoutGroup::ArrangeAcross(int32_t axis) {
  const float room = InnerSize(axis);
  for (const auto& child : LayoutChildren()) {
    const LayoutSize size = SizeOfChild(*child, axis);
    // The minimum wins over the room, so a child may stick out of the group.
    const float own = std::max(size.min, control_[axis] && size.flexible > 0 ? room : std::min(room, size.preferred));
    PlaceChild(*child, axis, StartOffset(axis, own), own);
  }
}

}  // namespace Engine
