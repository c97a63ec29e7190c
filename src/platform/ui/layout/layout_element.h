// States an object's layout size outright, over what its text, image or group would ask for. Negative: not stated.
#pragma once

#include <array>

#include "platform/ui/layout/layout_roles.h"
#include "platform/ui/ui_component.h"

namespace Engine {

// Holds one LayoutSize per axis and offers it to LayoutSizeOf like any other source. Each of the
// six numbers counts separately, so a stated minimum width leaves the preferred width to the other
// sources.
class LayoutElement : public UiComponent, public LayoutSource {
 public:
  bool IgnoreLayout() const { return ignore_layout_; }
  // LayoutGroup::Measure reads this when it collects children; an ignored child is neither counted
  // nor placed.
  void SetIgnoreLayout(bool ignore) { SetProperty(ignore_layout_, ignore); }
  float MinWidth() const { return sizes_[0].min; }
  void SetMinWidth(float width) { SetProperty(sizes_[0].min, width); }
  float MinHeight() const { return sizes_[1].min; }
  void SetMinHeight(float height) { SetProperty(sizes_[1].min, height); }
  float PreferredWidth() const { return sizes_[0].preferred; }
  void SetPreferredWidth(float width) { SetProperty(sizes_[0].preferred, width); }
  float PreferredHeight() const { return sizes_[1].preferred; }
  void SetPreferredHeight(float height) { SetProperty(sizes_[1].preferred, height); }
  float FlexibleWidth() const { return sizes_[0].flexible; }
  void SetFlexibleWidth(float weight) { SetProperty(sizes_[0].flexible, weight); }
  float FlexibleHeight() const { return sizes_[1].flexible; }
  void SetFlexibleHeight(float weight) { SetProperty(sizes_[1].flexible, weight); }

  LayoutSize SizeOnAxis(int32_t axis) override { return sizes_[axis]; }
  // Outranks the default 0, so a stated value wins even when it is smaller: 50 here beats 200 from
  // a group on the same object.
  int32_t LayoutPriority() const override { return 1; }

 protected:
  void OnEnable() override { SetLayoutDirty(); }
  void OnDisable() override { SetLayoutDirty(); }

 private:
  template <class T>
  void SetProperty(T& field, T value) {
    // Setting an equal value causes no new layout.
    if (Change(field, value)) SetLayoutDirty();
  }

  bool ignore_layout_ = false;
  std::array<LayoutSize, 2> sizes_;
};

}  // namespace Engine
