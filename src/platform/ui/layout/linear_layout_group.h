// Children in a row or a column. Each gets its minimum size, then its preferred size as far as the room goes, then a
// share of the rest by its flexible weight. On an axis that the group does not control a child keeps its own size.
#pragma once

#include "platform/ui/layout/layout_group.h"

namespace Engine {

class LinearLayoutGroup : public LayoutGroup {
 public:
  float Spacing() const { return spacing_; }
  void SetSpacing(float spacing) { SetProperty(spacing_, spacing); }
  bool ChildControlWidth() const { return control_[0]; }
  void SetChildControlWidth(bool control) { SetProperty(control_[0], control); }
  bool ChildControlHeight() const { return control_[1]; }
  void SetChildControlHeight(bool control) { SetProperty(control_[1], control); }
  // Gives every child a flexible weight of at least 1.
  bool ChildForceExpandWidth() const { return expand_[0]; }
  void SetChildForceExpandWidth(bool expand) { SetProperty(expand_[0], expand); }
  bool ChildForceExpandHeight() const { return expand_[1]; }
  void SetChildForceExpandHeight(bool expand) { SetProperty(expand_[1], expand); }
  bool ReverseArrangement() const { return reverse_; }
  void SetReverseArrangement(bool reverse) { SetProperty(reverse_, reverse); }

  void SetLayoutHorizontal() override { Arrange(0); }
  void SetLayoutVertical() override { Arrange(1); }

 protected:
  explicit LinearLayoutGroup(int32_t main_axis) : main_axis_(main_axis) {}
  LayoutSize MeasureChildren(int32_t axis) override;

 private:
  LayoutSize SizeOfChild(RectTransform& child, int32_t axis) const;
  void Arrange(int32_t axis);
  void ArrangeAlong(int32_t axis);
  void ArrangeAcross(int32_t axis);

  int32_t main_axis_;
  float spacing_ = 0;
  std::array<bool, 2> control_ = {true, true};
  std::array<bool, 2> expand_ = {false, false};
  bool reverse_ = false;
};

class HorizontalLayoutGroup : public LinearLayoutGroup {
 public:
  HorizontalLayoutGroup() : LinearLayoutGroup(0) {}
};

class VerticalLayoutGroup : public LinearLayoutGroup {
 public:
  VerticalLayoutGroup() : LinearLayoutGroup(1) {}
};

}  // namespace Engine
