/*
 * Collects and measures the children for the derived groups, and turns their edge positions into
 * anchored ones.
 */
#include "platform/ui/layout/layout_group.h"

#include "platform/ui/hierarchy.h"
#include "platform/ui/layout/layout_element.h"

namespace Engine {

void LayoutGroup::Measure(int32_t axis) {
  if (axis == 0) {
    // Only the horizontal pass collects children; the vertical one reuses the list, so axis 0 must
    // be measured first.
    children_.clear();
    ForEachActiveChild(Box(), [&](RectTransform& child) {
      const LayoutElement* element = FindEnabled<LayoutElement>(child);
      if (!element || !element->IgnoreLayout()) children_.emplace_back(&child);
    });
  }
  sizes_[axis] = MeasureChildren(axis);
}

float LayoutGroup::InnerSize(int32_t axis) { return Box().Size()[axis] - padding_.Along(axis); }

float LayoutGroup::StartOffset(int32_t axis, float content_size) {
  return padding_.Before(axis) + (InnerSize(axis) - content_size) * AlignmentOnAxis(child_alignment_, axis);
}

void LayoutGroup::PlaceChild(RectTransform& child, int32_t axis, float position, float size) {
  RectTransform::Shape shape = child.GetShape();
  // The other axis keeps its size when the anchors close up.
  shape.size_delta = child.Size();
  shape.anchor_min = shape.anchor_max = {0, 1};
  shape.size_delta[axis] = size;
  // Positions count downwards but y points up, hence the minus: position 10, size 40 and pivot 0.5
  // give -30.
  shape.anchored_position[axis] = axis == 0 ? position + size * shape.pivot.x : -position - size * (1 - shape.pivot.y);
  child.SetShape(shape);
}

}  // namespace Engine
