// The two parts a component can play in automatic layout. Axis 0 is x and axis 1 is y; all widths are settled before
// any height is asked for, so that wrapped text knows its width.
#pragma once

#include <cstdint>

namespace Engine {

class RectTransform;

// The room that something needs, would like, and its share of what is left over. A negative value is no opinion.
struct LayoutSize {
  float min = -1;
  float preferred = -1;
  float flexible = -1;
};

// Says how large its object wants to be.
class LayoutSource {
 public:
  virtual LayoutSize SizeOnAxis(int32_t axis) = 0;
  // Among the sources of one object the highest priority wins, then the largest value.
  virtual int32_t LayoutPriority() const { return 0; }

 protected:
  ~LayoutSource() = default;
};

// Sets the size of its own object or, if it is a LayoutGroup, places the children.
class LayoutController {
 public:
  virtual void SetLayoutHorizontal() = 0;
  virtual void SetLayoutVertical() = 0;

 protected:
  ~LayoutController() = default;
};

// What the enabled sources of an object ask for together; nothing in it is negative.
LayoutSize LayoutSizeOf(RectTransform& box, int32_t axis);

}  // namespace Engine
