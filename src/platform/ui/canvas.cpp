/*
 * Fits a root canvas to the screen or its camera, and tells each view whether and where to draw
 * it. Enabling enters the canvas in its box's Parts and in the shared CanvasUpdates. The root, the
 * hidden state and the camera are looked up afresh through the parents at each question, so a
 * change of parent leaves nothing stale here. The root's render mode and camera decide for the
 * canvases inside it.
 */
#include "platform/ui/canvas.h"

#include "platform/render/camera.h"
#include "platform/render/screen.h"
#include "platform/render/sorting_layer.h"
#include "platform/ui/canvas_painter.h"
#include "platform/ui/canvas_scaler.h"
#include "platform/ui/canvas_updates.h"
#include "platform/ui/hierarchy.h"

namespace Engine {

void Canvas::ForceUpdateCanvases() { CanvasUpdates::Shared().Run(); }

void Canvas::SetRenderMode(Engine::RenderMode mode) {
  if (Change(render_mode_, mode)) FitToScreen();
}

void Canvas::SetWorldCamera(Ref<Camera> camera) {
  if (Change(world_camera_, camera)) FitToScreen();
}

std::string Canvas::SortingLayerName() const { return SortingLayer::IDToName(SortingLayerID); }

void Canvas::SetSortingLayerName(std::string_view name) { SortingLayerID = SortingLayer::NameToID(name); }

// Kept at 0.01 or more, because FitToScreen divides by it.
void Canvas::SetScaleFactor(float factor) {
  if (Change(scale_factor_, Mathf::Max(factor, 0.01f))) NotifyBelow(Box(), &UiComponent::OnGlyphsStale);
}

// Does not stop at the first canvas found, so the topmost wins. Disabled canvases are not in Parts
// and are passed over; with none found, the answer is this canvas itself.
Canvas& Canvas::RootCanvas() {
  Canvas* root = this;
  for (Transform* above = &Box(); above; above = ParentOf(*above)) {
    if (Canvas* canvas = PartsOf(*above).canvas) root = canvas;
  }
  return *root;
}

bool Canvas::IsOverlay() {
  const Canvas& root = RootCanvas();
  return root.render_mode_ == RenderMode::ScreenSpaceOverlay ||
         (root.render_mode_ == RenderMode::ScreenSpaceCamera && !root.world_camera_);
}

bool Canvas::IsHidden() {
  for (Transform* above = &Box(); above; above = ParentOf(*above)) {
    if (PartsOf(*above).hidden) return true;
  }
  return false;
}

Ref<Camera> Canvas::EventCamera() {
  if (IsOverlay()) return {};
  const Ref<Camera> camera = RootCanvas().world_camera_;
  return camera ? camera : Camera::Main();
}

void Canvas::FitToScreen() {
  if (!IsActive() || render_mode_ == RenderMode::WorldSpace || !IsRootCanvas() || IsHidden()) return;
  Camera* camera = EventCamera().Get();
  const Vector2 pixels = camera ? camera->PixelRect().Size() : Screen::Size();
  // Written as a negation so that NaN is turned away too. A height of zero would end up as a
  // divisor below.
  if (!(pixels.x > 0 && pixels.y > 0)) return;
  // Comes first, because the size and the scale below both use the factor.
  if (const CanvasScaler* scaler = FindEnabled<CanvasScaler>(Box())) SetScaleFactor(scaler->ScaleFor(pixels));

  RectTransform& box = Box();
  box.SetShape({.anchored_position = box.AnchoredPosition(), .size_delta = pixels / scale_factor_});
  const Vector3 position =
      camera ? camera->ViewportToWorldPoint({0.5f, 0.5f, PlaneDistance}) : Vector3{pixels.x / 2, pixels.y / 2, 0};
  const Quaternion rotation = camera ? camera->GetTransform().Rotation() : Quaternion{};
  // Twice the orthographic size is the height of the view in world units. With size 5, 1000 pixels
  // and factor 2, the canvas is 500 units high at scale 0.02, which makes 10 and fills the view.
  const Vector3 scale = Vector3::One() * scale_factor_ * (camera ? 2 * camera->OrthographicSize / pixels.y : 1);
  // A write would make every transform below work out its matrix again.
  if (box.Position() != position) box.SetPosition(position);
  if (box.Rotation() != rotation) box.SetRotation(rotation);
  if (box.LocalScale() != scale) box.SetLocalScale(scale);
}

std::optional<Placement> Canvas::Place(const View& view) {
  if (!SortsItself() || IsHidden() || IsOverlay() != (view.camera == nullptr)) return std::nullopt;
  if (view.camera) {
    const Canvas& root = RootCanvas();
    const bool world = root.render_mode_ == RenderMode::WorldSpace;
    // A world canvas shows in every camera that sees its layer, a camera canvas only in its own.
    if (world ? !view.camera->SeesLayer(GetObject().Layer()) : root.world_camera_ != view.camera) return std::nullopt;
  }
  return Placement{.sorting_layer = SortingLayerID, .sorting_order = SortingOrder, .position = Box().Position()};
}

void Canvas::Draw(const View& view, DrawList& list) { PaintCanvas(Box(), view, list); }

void Canvas::OnEnable() {
  Box().Parts.canvas = this;
  // Must be cleared before FitToScreen, which does nothing for a hidden canvas.
  Box().Parts.hidden = false;
  CanvasUpdates::Shared().Add(*this);
  SetShown(true);
  FitToScreen();
  NotifyBelow(Box(), &UiComponent::OnGlyphsStale);
}

void Canvas::OnDisable() {
  Box().Parts.canvas = nullptr;
  // A canvas that stops while still enabled does not count as hidden.
  Box().Parts.hidden = !Enabled();
  CanvasUpdates::Shared().Remove(*this);
  SetShown(false);
}

}  // namespace Engine
