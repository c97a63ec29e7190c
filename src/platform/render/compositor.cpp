/*
 * Draws frames, single cameras and captures. For each view the Stage collects what is visible into
 * list_, and Flush hands that list to the painter with a target, a viewport and an optional clear.
 * DrawFrame draws cameras with target textures first, then the screen's cameras by depth, then the
 * overlay. list_, cameras_ and the scaled texture are reused between draws, so each step must
 * finish with them before the next begins.
 */
#include "platform/render/compositor.h"

#include <algorithm>
#include <cmath>

#include "platform/base/log.h"
#include "platform/base/numbers.h"
#include "platform/render/built_in_shaders.h"
#include "platform/render/camera.h"
#include "platform/render/gl/gl_painter.h"
#include "platform/render/gl/gl_texture.h"
#include "platform/render/material.h"
#include "platform/render/screen.h"
#include "platform/render/stage.h"
#include "platform/render/window.h"
#include "platform/scene/time.h"
#include "platform/scene/world.h"

namespace Engine {
namespace {

// Keeps the texture while its size fits and replaces it otherwise, which ends any reference
// returned earlier for the same pointer.
const RenderTexture& Sized(std::unique_ptr<RenderTexture>& texture, int32_t width, int32_t height) {
  if (!texture || texture->Width() != width || texture->Height() != height) {
    texture = std::make_unique<RenderTexture>(width, height);
  }
  return *texture;
}

PixelRect ViewportOf(const Camera& camera) {
  const Rect area = camera.PixelRect();
  return {ToInt(area.x), ToInt(area.y), camera.PixelWidth(), camera.PixelHeight()};
}

Vector2 SizeOf(PixelRect area) { return {static_cast<float>(area.width), static_cast<float>(area.height)}; }

// Overlay objects may be turned in depth, which must not cut them off.
Matrix4 OverlayMatrix(Vector2 size) { return Matrix4::Ortho(0, size.x, 0, size.y, -1e5f, 1e5f); }

}  // namespace

Compositor& Compositor::Get() { return World::Get<Compositor>(); }

Compositor::Compositor() = default;
Compositor::~Compositor() = default;

void Compositor::Flush(const RenderTexture* target, PixelRect viewport, std::optional<Color> clear,
                       const Matrix4& world_to_clip) {
  // An empty list still has to be drawn when there is something to clear.
  if (!clear && list_.Batches().empty()) return;
  // The painter is made on demand, and made anew whenever the GL context does not hold it.
  if (!GlContext::Holds(painter_.get())) painter_ = std::make_unique<GlPainter>();
  painter_->Draw({target, viewport, clear, world_to_clip, Time::Now()}, list_, counts_);
}

void Compositor::DrawCamera(const Camera& camera, const RenderTexture* target) {
  const PixelRect viewport = ViewportOf(camera);
  // A camera whose viewport lies outside its target, or has no area, is skipped before anything is
  // collected.
  if (viewport.IsEmpty()) return;
  const View view{&camera, camera.WorldToClipMatrix(), SizeOf(viewport)};
  Stage::Get().Collect(view, list_);
  // Left unset for a camera that clears only depth, so that earlier cameras' colours remain.
  std::optional<Color> clear;
  if (camera.ClearFlags == CameraClearFlags::SolidColor) {
    clear = camera.BackgroundColor;
    // The screen is given an opaque background, while a texture keeps the alpha that was asked
    // for.
    if (!camera.TargetTexture) clear->a = 1;
  }
  const bool scaled = RenderScale::WidthScaleFactor() < 1 || RenderScale::HeightScaleFactor() < 1;
  // Scaling is for cameras that draw to the screen and allow it; one factor below 1 is enough.
  if (scaled && camera.AllowDynamicResolution && !camera.TargetTexture) {
    DrawScaled(camera, target, viewport, clear);
  } else {
    Flush(target, viewport, clear, view.world_to_clip);
  }
}

// Draws the collected list into a smaller texture, then stretches that over the viewport.
// DrawCamera must have filled list_ beforehand.
void Compositor::DrawScaled(const Camera& camera, const RenderTexture* target, PixelRect viewport,
                            std::optional<Color> clear) {
  const Vector2 size = SizeOf(viewport);
  // Rounding up keeps a small viewport from shrinking to zero pixels: 1001 at a factor of 0.5
  // becomes 501.
  const RenderTexture& small = Sized(scaled_, static_cast<int32_t>(std::ceil(size.x * RenderScale::WidthScaleFactor())),
                                     static_cast<int32_t>(std::ceil(size.y * RenderScale::HeightScaleFactor())));
  // The texture still holds an earlier picture, so it is cleared even for a camera that keeps what
  // lies beneath. Clearing to transparent lets that show through after the stretch.
  Flush(&small, {0, 0, small.Width(), small.Height()}, clear.value_or(Color::Clear()), camera.WorldToClipMatrix());

  if (!stretch_) stretch_ = std::make_shared<Material>(BuiltInShader(kPremultipliedShader));
  // The camera's own batches are already drawn, so the list is free to carry the single quad.
  list_.Clear();
  // With an identity matrix, a quad from -1 to 1 is already in clip space and fills the viewport.
  list_.AddQuad({stretch_.get(), &small}, {-1, -1, 1, 1}, {0, 0, 1, 1}, Matrix4::Identity(), {255, 255, 255, 255});
  Flush(target, viewport, std::nullopt, Matrix4::Identity());
}

void Compositor::DrawFrame(const RenderTexture* screen) {
  WillDraw.Invoke();
  counts_ = {};
  const PixelRect whole{0, 0, Screen::Width(), Screen::Height()};
  // Listed after WillDraw, so cameras that its listeners enable or disable are taken into account.
  Camera::ListEnabled(cameras_);
  // One that fails, as when the driver refuses its target, does not cost the rest of the picture.
  const auto draw = [this](const Camera& camera, const RenderTexture* target) {
    CatchAndLog([&] { DrawCamera(camera, target); });
  };
  // Pictures first, since the screen may show them.
  for (Ref<Camera> camera : cameras_) {
    if (camera->TargetTexture) draw(*camera, camera->TargetTexture.get());
  }
  std::erase_if(cameras_, [](Ref<Camera> camera) { return camera->TargetTexture != nullptr; });
  // A camera that clears the whole screen makes the black fill below unnecessary. Without either,
  // areas outside the viewports would keep old pixels.
  const bool covered = std::ranges::any_of(cameras_, [&](Ref<Camera> camera) {
    return camera->ClearFlags == CameraClearFlags::SolidColor && ViewportOf(*camera) == whole;
  });
  if (!covered) {
    // Batches left over from the last view would otherwise be drawn along with the black fill.
    list_.Clear();
    Flush(screen, whole, Color::Black(), Matrix4::Identity());
  }
  for (Ref<Camera> camera : cameras_) draw(*camera, screen);

  // The overlay has no camera; one unit is one pixel, counted from the lower left corner. It goes
  // on last and without a clear, at full resolution even when cameras are scaled.
  const View overlay{nullptr, OverlayMatrix(SizeOf(whole)), SizeOf(whole)};
  Stage::Get().Collect(overlay, list_);
  Flush(screen, whole, std::nullopt, overlay.world_to_clip);
  // The counts add up over the flushes since they were reset at the start of the frame.
  FrameStats::Record(counts_);
}

void Compositor::DrawIntoTarget(const Camera& camera) {
  WillDraw.Invoke();
  // Checked after WillDraw, whose listeners may have destroyed the camera or taken away its
  // target.
  if (camera.IsAlive() && camera.TargetTexture) DrawCamera(camera, camera.TargetTexture.get());
}

// A null source stands for the screen, for which a whole frame is drawn into an off-screen
// texture. With a window, a given texture is read as it stands. Without one, the enabled cameras
// that target it are drawn first, by depth.
std::vector<uint8_t> Compositor::Read(const RenderTexture* source, PixelRect area) {
  if (!source) {
    source = &Sized(off_screen_, Screen::Width(), Screen::Height());
    DrawFrame(source);
  } else if (!Window::Current()) {
    // No frame has drawn the cameras that feed this texture.
    WillDraw.Invoke();
    Camera::ListEnabled(cameras_);
    for (Ref<Camera> camera : cameras_) {
      // Not wrapped in CatchAndLog as in DrawFrame, so a failure reaches the caller.
      if (camera->TargetTexture.get() == source) DrawCamera(*camera, source);
    }
  }
  return GlTexture::Read(*source, area);
}

// Draws a fresh frame through Read, so WillDraw listeners run and frame statistics are recorded.
// The picture has no alpha channel.
std::shared_ptr<Texture2D> Compositor::CaptureScreen() {
  auto picture = std::make_shared<Texture2D>(Screen::Width(), Screen::Height(), TextureFormat::RGB24);
  const PixelRect whole{0, 0, picture->Width(), picture->Height()};
  picture->Write(whole, Read(nullptr, whole));
  return picture;
}

}  // namespace Engine
