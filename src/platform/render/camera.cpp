/*
 * Tracks the enabled cameras and converts points between world, viewport and screen. PixelRect is
 * the base of the geometry: Aspect follows from it unless one was set, and the size of the view
 * follows from Aspect. Conversions between world and screen go by way of the viewport, so both
 * directions rest on the same two pairs of functions. Drawing itself is left to the Compositor.
 */
#include "platform/render/camera.h"

#include <algorithm>

#include "platform/base/errors.h"
#include "platform/base/vector_int.h"
#include "platform/render/compositor.h"
#include "platform/render/screen.h"
#include "platform/render/texture.h"
#include "platform/scene/scene_object.h"
#include "platform/scene/transform.h"
#include "platform/scene/world.h"

namespace Engine {
namespace {

// Plain pointers in order of enabling, not of depth. OnDisable must take out what OnEnable put in,
// or the list would keep a dangling pointer.
struct EnabledCameras {
  std::vector<Camera*> list;
};

std::vector<Camera*>& Cameras() { return World::Get<EnabledCameras>().list; }

// OrthographicSize is half the height, so a size of 5 at an aspect of 2 gives a half size of 10 by
// 5.
Vector2 HalfSizeOf(const Camera& camera) { return Vector2{camera.Aspect(), 1} * camera.OrthographicSize; }

// Undoes the camera's placement: the translation applies first, then the inverse rotation.
Matrix4 WorldToCamera(const Transform& transform) {
  return Matrix4::Rotate(transform.Rotation().Inverse()) * Matrix4::Translate(-transform.Position());
}

}  // namespace

void Camera::OnEnable() { Cameras().push_back(this); }
void Camera::OnDisable() { std::erase(Cameras(), this); }

// Takes the tagged camera that was enabled earliest, whatever its depth.
Ref<Camera> Camera::Main() {
  for (Camera* camera : Cameras()) {
    if (camera->GetObject().Tag() == "MainCamera") return camera;
  }
  return nullptr;
}

// Each camera goes in front of the first one with a greater depth, so cameras of equal depth stay
// in order of enabling. Depths 0, 1, 0 put the third camera between the other two. The caller's
// vector is refilled, which lets it be reused from frame to frame.
void Camera::ListEnabled(std::vector<Ref<Camera>>& cameras) {
  cameras.clear();
  for (Camera* camera : Cameras()) {
    const auto deeper =
        std::ranges::find_if(cameras, [camera](Ref<Camera> other) { return other->Depth > camera->Depth; });
    cameras.insert(deeper, camera);
  }
}

std::vector<Ref<Camera>> Camera::AllCameras() {
  std::vector<Ref<Camera>> cameras;
  ListEnabled(cameras);
  return cameras;
}

Rect Camera::PixelRect() const {
  const Vector2 size =
      TargetTexture ? Vector2Int{TargetTexture->Width(), TargetTexture->Height()}.ToFloat() : Screen::Size();
  // Corners are rounded, not sizes, so that cameras sharing an edge leave no gap or overlap. On a
  // target 101 pixels wide, the edge at 0.5 rounds to the same pixel for the left half and the
  // right.
  const auto snap = [size](Vector2 fraction) { return Vector2Int::RoundToInt(fraction * size).ToFloat(); };
  // A viewport that reaches beyond the target is cut to it, and the result can be empty.
  return Rect::FromMinMax(snap(ViewportRect.Min()), snap(ViewportRect.Max())).Intersection({0, 0, size.x, size.y});
}

int32_t Camera::PixelWidth() const { return ToInt(PixelRect().width); }
int32_t Camera::PixelHeight() const { return ToInt(PixelRect().height); }

float Camera::Aspect() const {
  const Rect area = PixelRect();
  // An empty area counts as square, which avoids dividing by zero.
  return aspect_.value_or(area.width > 0 && area.height > 0 ? area.width / area.height : 1);
}

void Camera::SetAspect(float aspect) {
  // Written as a negation so that NaN is refused along with zero and negative values.
  if (!(aspect > 0)) throw ArgumentError("A camera's aspect must be above 0");
  aspect_ = aspect;
}

Vector3 Camera::WorldToViewportPoint(Vector3 point) const {
  const Vector3 seen = WorldToCamera(GetTransform()).MultiplyPoint(point);
  // Dividing by the half size maps the view to -1 to 1, and the rest maps that to 0 to 1. With a
  // half size of 5 by 5, a point 5 to the right of the centre and 10 in front gives (1, 0.5, 10).
  return ToVector3((seen.XY() / HalfSizeOf(*this) + Vector2::One()) / 2, seen.z);
}

Vector3 Camera::ViewportToWorldPoint(Vector3 point) const {
  // Reverses WorldToViewportPoint step by step; z passes through as the distance along the
  // camera's axis.
  const Vector3 seen = ToVector3((point.XY() * 2 - Vector2::One()) * HalfSizeOf(*this), point.z);
  return GetTransform().Position() + GetTransform().Rotation() * seen;
}

Vector3 Camera::ScreenToViewportPoint(Vector3 point) const {
  const Rect area = PixelRect();
  // The size is raised to at least one pixel so that an empty area does not divide by zero.
  return ToVector3((point.XY() - area.Min()) / Vector2::Max(area.Size(), Vector2::One()), point.z);
}

Vector3 Camera::ViewportToScreenPoint(Vector3 point) const {
  const Rect area = PixelRect();
  return ToVector3(area.Min() + point.XY() * area.Size(), point.z);
}

Vector3 Camera::WorldToScreenPoint(Vector3 point) const { return ViewportToScreenPoint(WorldToViewportPoint(point)); }
Vector3 Camera::ScreenToWorldPoint(Vector3 point) const { return ViewportToWorldPoint(ScreenToViewportPoint(point)); }

Matrix4 Camera::WorldToClipMatrix() const {
  const Vector2 half = HalfSizeOf(*this);
  return Matrix4::Ortho(-half.x, half.x, -half.y, half.y, NearClipPlane, FarClipPlane) * WorldToCamera(GetTransform());
}

// Without a TargetTexture this draws nothing.
void Camera::Render() { Compositor::Get().DrawIntoTarget(*this); }

}  // namespace Engine
