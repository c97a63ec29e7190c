// An orthographic camera. It looks along its transform's z axis; the transform's scale has no effect.
//
// Screen points are pixels from the lower left corner of the target, viewport points fractions of the camera's own
// rectangle. The z of both is the distance in front of the camera.
#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <vector>

#include "platform/base/color.h"
#include "platform/base/enum_names.h"
#include "platform/base/matrix.h"
#include "platform/base/rect.h"
#include "platform/scene/component.h"

namespace Engine {

class RenderTexture;

// Depth keeps what cameras of lower depth have drawn.
enum class CameraClearFlags { SolidColor, Depth };
LUMO_ENUM_NAMES(CameraClearFlags, SolidColor, Depth)

class Camera : public Component {
 public:
  // The first enabled camera whose object has the tag "MainCamera".
  static Ref<Camera> Main();
  // The enabled cameras, by depth.
  static std::vector<Ref<Camera>> AllCameras();
  static void ListEnabled(std::vector<Ref<Camera>>& cameras);

  // Half the height of the view, in world units.
  float OrthographicSize = 5;
  float NearClipPlane = 0.3f;
  float FarClipPlane = 1000;
  float Depth = 0;
  CameraClearFlags ClearFlags = CameraClearFlags::SolidColor;
  Color BackgroundColor{0, 0, 0, 1};
  // One bit for each object layer.
  int32_t CullingMask = -1;
  // The part of the target that is drawn to, in fractions of it.
  Rect ViewportRect{0, 0, 1, 1};
  // Null for the screen.
  std::shared_ptr<RenderTexture> TargetTexture;
  // Whether the render scale applies to this camera.
  bool AllowDynamicResolution = false;

  bool SeesLayer(int32_t layer) const { return (static_cast<uint32_t>(CullingMask) >> (layer & 31) & 1) != 0; }
  Rect PixelRect() const;
  int32_t PixelWidth() const;
  int32_t PixelHeight() const;
  // Width over height: that of PixelRect() unless one was set.
  float Aspect() const;
  void SetAspect(float aspect);
  void ResetAspect() { aspect_.reset(); }

  Vector3 WorldToScreenPoint(Vector3 point) const;
  Vector3 ScreenToWorldPoint(Vector3 point) const;
  Vector3 WorldToViewportPoint(Vector3 point) const;
  Vector3 ViewportToWorldPoint(Vector3 point) const;
  Vector3 ScreenToViewportPoint(Vector3 point) const;
  Vector3 ViewportToScreenPoint(Vector3 point) const;
  Matrix4 WorldToClipMatrix() const;

  // Draws into TargetTexture now, whether or not the camera is enabled. The screen is drawn by the frame alone.
  void Render();

 protected:
  void OnEnable() override;
  void OnDisable() override;

 private:
  std::optional<float> aspect_;
};

}  // namespace Engine
