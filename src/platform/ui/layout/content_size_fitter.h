// Gives its object the size that the object's own text, image or layout group asks for. It grows about its pivot.
#pragma once

#include "platform/base/enum_names.h"
#include "platform/ui/layout/layout_roles.h"
#include "platform/ui/ui_component.h"

namespace Engine {

enum class FitMode : int32_t { Unconstrained, MinSize, PreferredSize };
LUMO_ENUM_NAMES(FitMode, Unconstrained, MinSize, PreferredSize)

class ContentSizeFitter : public UiComponent, public LayoutController {
 public:
  FitMode HorizontalFit() const { return horizontal_; }
  void SetHorizontalFit(FitMode mode);
  FitMode VerticalFit() const { return vertical_; }
  void SetVerticalFit(FitMode mode);

  void SetLayoutHorizontal() override { Fit(0, horizontal_); }
  void SetLayoutVertical() override { Fit(1, vertical_); }

 protected:
  void OnEnable() override { SetLayoutDirty(); }

 private:
  void Fit(int32_t axis, FitMode mode);

  FitMode horizontal_ = FitMode::Unconstrained;
  FitMode vertical_ = FitMode::Unconstrained;
};

}  // namespace Engine
