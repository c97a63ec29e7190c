// Converts between screen pixels and the plane of a rectangle, as seen through a camera or, with none, on an overlay.
#pragma once

#include <optional>

#include "platform/ui/rect_transform.h"

namespace Engine {

class Camera;

class ScreenProjection {
 public:
  explicit ScreenProjection(Ref<Camera> camera);
  // The one through which the canvas above `box` is seen.
  static ScreenProjection Of(RectTransform& box);

  Vector2 ToScreen(Vector3 world_point) const { return world_to_screen_.MultiplyPoint(world_point).XY(); }
  Rect ToScreen(RectTransform& box, Rect local) const;
  // Nothing when the rectangle is seen edge-on or is scaled to zero.
  std::optional<Vector2> ToLocal(RectTransform& box, Vector2 screen_point) const;
  bool Contains(RectTransform& box, Vector2 screen_point) const;

 private:
  Matrix4 world_to_screen_;
};

}  // namespace Engine
