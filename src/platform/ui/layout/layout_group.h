// The base of the components that place their object's children. Inactive children, and those whose LayoutElement says
// so, are left alone.
#pragma once

#include <array>
#include <vector>

#include "platform/render/fonts/text_style.h"
#include "platform/ui/layout/layout_roles.h"
#include "platform/ui/ui_component.h"

namespace Engine {

struct RectOffset {
  int32_t Before(int32_t axis) const { return axis == 0 ? Left : Top; }
  float Along(int32_t axis) const {
    return axis == 0 ? static_cast<float>(Left) + Right : static_cast<float>(Top) + Bottom;
  }
  bool operator==(const RectOffset&) const = default;

  int32_t Left = 0;
  int32_t Right = 0;
  int32_t Top = 0;
  int32_t Bottom = 0;
};

class LayoutGroup : public UiComponent, public LayoutSource, public LayoutController {
 public:
  RectOffset Padding() const { return padding_; }
  void SetPadding(RectOffset padding) { SetProperty(padding_, padding); }
  TextAnchor ChildAlignment() const { return child_alignment_; }
  void SetChildAlignment(TextAnchor alignment) { SetProperty(child_alignment_, alignment); }

  // Takes stock of the children, whose own groups have been measured already.
  void Measure(int32_t axis);
  LayoutSize SizeOnAxis(int32_t axis) override { return sizes_[axis]; }

 protected:
  // The group's own size, padding included.
  virtual LayoutSize MeasureChildren(int32_t axis) = 0;

  // As they were when the group was last measured.
  const std::vector<Ref<RectTransform>>& LayoutChildren() const { return children_; }
  float InnerSize(int32_t axis);
  // Where content of this size begins, given the padding and the alignment.
  float StartOffset(int32_t axis, float content_size);
  // `position` counts from the group's left or top edge to the child's.
  static void PlaceChild(RectTransform& child, int32_t axis, float position, float size);

  template <class T>
  void SetProperty(T& field, const T& value) {
    if (Change(field, value)) SetLayoutDirty();
  }

  void OnEnable() override { SetLayoutDirty(); }
  void OnDisable() override { SetLayoutDirty(); }
  void OnTransformChildrenChanged() override { SetLayoutDirty(); }

 private:
  RectOffset padding_;
  TextAnchor child_alignment_ = TextAnchor::UpperLeft;
  std::vector<Ref<RectTransform>> children_;
  std::array<LayoutSize, 2> sizes_;
};

}  // namespace Engine
