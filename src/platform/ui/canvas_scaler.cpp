#include "platform/ui/canvas_scaler.h"

#include <cmath>

#include "platform/ui/canvas.h"

namespace Engine {

float CanvasScaler::ScaleFor(Vector2 screen) const {
  if (ScaleMode == ScaleMode::ConstantPixelSize) return ScaleFactor;
  const Vector2 ratio = screen / Vector2::Max(ReferenceResolution, Vector2::One());
  if (ScreenMatchMode == ScreenMatchMode::Expand) return Mathf::Min(ratio.x, ratio.y);
  if (ScreenMatchMode == ScreenMatchMode::Shrink) return Mathf::Max(ratio.x, ratio.y);
  // The geometric mean, so that twice as wide and half as high cancel out.
  const float match = Mathf::Clamp01(MatchWidthOrHeight);
  return std::pow(ratio.x, 1 - match) * std::pow(ratio.y, match);
}

void CanvasScaler::OnEnable() {
  if (Canvas* canvas = Box().Parts.canvas) canvas->FitToScreen();
}

}  // namespace Engine
