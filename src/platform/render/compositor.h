// Turns the scene into pixels: the cameras in order of depth, then the overlay. Nothing else starts the graphics
// driver.
#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "platform/base/event.h"
#include "platform/render/camera.h"
#include "platform/render/draw_list.h"
#include "platform/render/drawable.h"
#include "platform/render/frame_stats.h"
#include "platform/render/texture.h"

namespace Engine {

class GlPainter;
class Material;

class Compositor {
 public:
  static Compositor& Get();

  Compositor();
  ~Compositor();

  // Raised before anything is drawn, also out of turn for a picture: the last chance to bring geometry up to date.
  Event<> WillDraw;

  // Draws a whole frame, with `screen` standing for the screen; null is the window itself.
  void DrawFrame(const RenderTexture* screen);
  // What Camera::Render does.
  void DrawIntoTarget(const Camera& camera);
  // RGBA rows, bottom first, of an area inside `source`, or inside the screen when that is null.
  std::vector<uint8_t> Read(const RenderTexture* source, PixelRect area);
  // The screen as the scene now stands.
  std::shared_ptr<Texture2D> CaptureScreen();

 private:
  void DrawCamera(const Camera& camera, const RenderTexture* target);
  void DrawScaled(const Camera& camera, const RenderTexture* target, PixelRect viewport, std::optional<Color> clear);
  void Flush(const RenderTexture* target, PixelRect viewport, std::optional<Color> clear, const Matrix4& world_to_clip);

  DrawList list_;
  DrawCounts counts_;
  std::vector<Ref<Camera>> cameras_;
  std::unique_ptr<GlPainter> painter_;
  std::unique_ptr<RenderTexture> off_screen_;
  std::unique_ptr<RenderTexture> scaled_;
  std::shared_ptr<Material> stretch_;
};

}  // namespace Engine
