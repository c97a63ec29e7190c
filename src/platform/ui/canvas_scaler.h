// Chooses the scale of the screen-space root canvas on its object.
#pragma once

#include "platform/base/enum_names.h"
#include "platform/ui/ui_component.h"

namespace Engine {

enum class ScaleMode : int32_t { ConstantPixelSize, ScaleWithScreenSize };
LUMO_ENUM_NAMES(ScaleMode, ConstantPixelSize, ScaleWithScreenSize)

// Expand keeps the canvas at least as large as the reference on both axes, Shrink at most as large.
enum class ScreenMatchMode : int32_t { MatchWidthOrHeight, Expand, Shrink };
LUMO_ENUM_NAMES(ScreenMatchMode, MatchWidthOrHeight, Expand, Shrink)

class CanvasScaler : public UiComponent {
 public:
  float ScaleFor(Vector2 screen) const;

  Engine::ScaleMode ScaleMode = Engine::ScaleMode::ConstantPixelSize;
  float ScaleFactor = 1;  // Of the constant mode.
  Vector2 ReferenceResolution{800, 600};
  Engine::ScreenMatchMode ScreenMatchMode = Engine::ScreenMatchMode::MatchWidthOrHeight;
  float MatchWidthOrHeight = 0;  // 0 matches the width, 1 the height.

 protected:
  void OnEnable() override;
};

}  // namespace Engine
