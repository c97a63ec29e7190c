// The driver's side of a Texture.
#pragma once

#include <optional>
#include <utility>

#include "platform/render/gl/gl_context.h"
#include "platform/render/texture.h"

namespace Engine {

class GlTexture : public GpuObject {
 public:
  // Binds the texture to the active unit, after sending whatever the driver lacks.
  static void Bind(const Texture& texture);
  // Makes the texture the target of drawing and the source of reading.
  static void BindAsTarget(const RenderTexture& texture);
  // RGBA rows of an area inside the texture, bottom row first.
  static std::vector<uint8_t> Read(const RenderTexture& texture, PixelRect area);

  explicit GlTexture(const Texture& texture);
  ~GlTexture() override;

 private:
  static GlTexture& Of(const Texture& texture);
  static void Upload(const Texture2D& picture, PixelRect area);
  void AttachFramebuffer(const Texture& texture);

  GLuint name_ = 0;
  GLuint framebuffer_ = 0;
  GLuint depth_stencil_ = 0;
  std::optional<std::pair<FilterMode, TextureWrapMode>> sampling_;
};

}  // namespace Engine
