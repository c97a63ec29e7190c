/*
 * Builds one matrix from world space to screen pixels and uses it both ways: forward to bound a
 * rectangle on the screen, backward to find where a screen point falls in a rectangle's own plane.
 * The hit test is the backward way plus a plain containment check, so turned and scaled boxes need
 * no special case.
 */
#include "platform/ui/screen_projection.h"

#include "platform/render/camera.h"
#include "platform/ui/canvas.h"

namespace Engine {

ScreenProjection::ScreenProjection(Ref<Camera> camera) {
  if (!camera) return;
  const Rect pixels = camera->PixelRect();
  // Clip x and y run from -1 to 1. In a view 800 pixels wide that starts at 0, clip x 0.5 lands at
  // 400 + 0.5 * 400 = 600.
  world_to_screen_ =
      Matrix4::Trs({pixels.Center().x, pixels.Center().y, 0}, {}, {pixels.width / 2, pixels.height / 2, 1}) *
      camera->WorldToClipMatrix();
}

ScreenProjection ScreenProjection::Of(RectTransform& box) {
  Canvas* canvas = box.NearestCanvas();
  return ScreenProjection(canvas ? canvas->EventCamera() : nullptr);
}

Rect ScreenProjection::ToScreen(RectTransform& box, Rect local) const {
  return BoxAround(local, world_to_screen_ * box.LocalToWorld());
}

// Cameras are orthographic, so the plane maps to the screen by an affine map, which is solved here.
std::optional<Vector2> ScreenProjection::ToLocal(RectTransform& box, Vector2 screen_point) const {
  const Matrix4& to_world = box.LocalToWorld();
  const Vector2 right = world_to_screen_.MultiplyVector(to_world.columns[0].XYZ()).XY();
  const Vector2 up = world_to_screen_.MultiplyVector(to_world.columns[1].XYZ()).XY();
  // Solves offset = x * right + y * up by Cramer's rule. With right (2, 0), up (0, 4) and offset
  // (6, 8), the area is 8 and the result (24, 16) / 8 = (3, 2).
  const float area = Vector2::Cross(right, up);
  if (area == 0) return std::nullopt;
  const Vector2 offset = screen_point - ToScreen(to_world.Position());
  return Vector2{Vector2::Cross(offset, up), Vector2::Cross(right, offset)} / area;
}

bool ScreenProjection::Contains(RectTransform& box, Vector2 screen_point) const {
  const std::optional<Vector2> local = ToLocal(box, screen_point);
  return local && box.Rect().Contains(*local);
}

}  // namespace Engine
