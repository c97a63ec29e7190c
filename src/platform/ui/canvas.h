// The root of a tree of graphics, which it draws in hierarchy order. A screen-space canvas sizes itself to the screen;
// a canvas inside another is part of it, unless it overrides the sorting.
#pragma once

#include <optional>

#include "platform/base/enum_names.h"
#include "platform/render/drawable.h"
#include "platform/ui/ui_component.h"

namespace Engine {

// A camera canvas without a camera is an overlay.
enum class RenderMode : int32_t { ScreenSpaceOverlay, ScreenSpaceCamera, WorldSpace };
LUMO_ENUM_NAMES(RenderMode, ScreenSpaceOverlay, ScreenSpaceCamera, WorldSpace)

class Canvas : public UiComponent, public Drawable {
 public:
  // Does now the layout and the rebuilding that would happen before the frame is drawn.
  static void ForceUpdateCanvases();

  // These three count on a root canvas only.
  Engine::RenderMode RenderMode() const { return render_mode_; }
  void SetRenderMode(Engine::RenderMode mode);
  Ref<Camera> WorldCamera() const { return world_camera_; }
  void SetWorldCamera(Ref<Camera> camera);
  float PlaneDistance = 100;

  bool OverrideSorting = false;
  int32_t SortingOrder = 0;
  int32_t SortingLayerID = 0;
  std::string SortingLayerName() const;
  void SetSortingLayerName(std::string_view name);

  // Screen pixels for each canvas unit; a CanvasScaler sets it.
  float ScaleFactor() const { return scale_factor_; }
  void SetScaleFactor(float factor);

  // The outermost canvas on or above this one.
  Canvas& RootCanvas();
  bool IsRootCanvas() { return &RootCanvas() == this; }
  bool SortsItself() { return OverrideSorting || IsRootCanvas(); }
  bool IsOverlay();
  // Disabling a canvas hides those inside it too.
  bool IsHidden();
  // What turns screen points into points on this canvas; empty for an overlay.
  Ref<Camera> EventCamera();

  // Brings a root canvas's rectangle and scale up to date with the screen and the camera.
  void FitToScreen();

  std::optional<Placement> Place(const View& view) override;
  void Draw(const View& view, DrawList& list) override;

 protected:
  void OnCreate() override { Box().Parts.hidden = !Enabled(); }
  void OnDestroy() override { Box().Parts.hidden = false; }
  void OnEnable() override;
  void OnDisable() override;

 private:
  Engine::RenderMode render_mode_ = RenderMode::ScreenSpaceOverlay;
  Ref<Camera> world_camera_;
  float scale_factor_ = 1;
};

}  // namespace Engine
