#include "platform/render/gl/gl_texture.h"

#include "platform/base/errors.h"
#include "platform/base/format.h"

namespace Engine {

GlTexture::GlTexture(const Texture& texture) : GpuObject(GlContext::Require()) {
  const auto* picture = dynamic_cast<const Texture2D*>(&texture);
  const bool alpha_only = picture && picture->Format() == TextureFormat::Alpha8;
  glGenTextures(1, &name_);
  glBindTexture(GL_TEXTURE_2D, name_);
  glTexStorage2D(GL_TEXTURE_2D, 1, alpha_only ? GL_R8 : GL_RGBA8, texture.Width(), texture.Height());
  if (alpha_only) {
    for (GLenum channel : {GL_TEXTURE_SWIZZLE_R, GL_TEXTURE_SWIZZLE_G, GL_TEXTURE_SWIZZLE_B}) {
      glTexParameteri(GL_TEXTURE_2D, channel, GL_ONE);
    }
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_SWIZZLE_A, GL_RED);
  }
  if (picture) {
    Upload(*picture, {0, 0, texture.Width(), texture.Height()});
  } else {
    AttachFramebuffer(texture);
  }
  texture.changed_ = {};
}

GlTexture::~GlTexture() {
  GlContext::Discard(*this, GlContext::Kind::Framebuffer, framebuffer_);
  GlContext::Discard(*this, GlContext::Kind::Renderbuffer, depth_stencil_);
  GlContext::Discard(*this, GlContext::Kind::Texture, name_);
}

// A render texture may first be met in the middle of a view, so the state that this needs is put back afterwards.
void GlTexture::AttachFramebuffer(const Texture& texture) {
  GLint previous = 0;
  GLboolean colors[4];
  glGetIntegerv(GL_FRAMEBUFFER_BINDING, &previous);
  glGetBooleanv(GL_COLOR_WRITEMASK, colors);
  const bool scissor = glIsEnabled(GL_SCISSOR_TEST);

  glGenRenderbuffers(1, &depth_stencil_);
  glBindRenderbuffer(GL_RENDERBUFFER, depth_stencil_);
  glRenderbufferStorage(GL_RENDERBUFFER, GL_DEPTH24_STENCIL8, texture.Width(), texture.Height());
  glGenFramebuffers(1, &framebuffer_);
  glBindFramebuffer(GL_FRAMEBUFFER, framebuffer_);
  glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, name_, 0);
  glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_DEPTH_STENCIL_ATTACHMENT, GL_RENDERBUFFER, depth_stencil_);
  glDisable(GL_SCISSOR_TEST);
  glColorMask(GL_TRUE, GL_TRUE, GL_TRUE, GL_TRUE);
  const GLfloat transparent[4] = {};
  glClearBufferfv(GL_COLOR, 0, transparent);

  glColorMask(colors[0], colors[1], colors[2], colors[3]);
  if (scissor) glEnable(GL_SCISSOR_TEST);
  glBindFramebuffer(GL_FRAMEBUFFER, previous);
}

GlTexture& GlTexture::Of(const Texture& texture) {
  if (!GlContext::Holds(texture.gpu_.get())) texture.gpu_ = std::make_unique<GlTexture>(texture);
  return static_cast<GlTexture&>(*texture.gpu_);
}

void GlTexture::Upload(const Texture2D& picture, PixelRect area) {
  const size_t first = (static_cast<size_t>(area.y) * picture.Width() + area.x) * picture.BytesPerPixel();
  glPixelStorei(GL_UNPACK_ROW_LENGTH, picture.Width());
  glTexSubImage2D(GL_TEXTURE_2D, 0, area.x, area.y, area.width, area.height,
                  picture.BytesPerPixel() == 1 ? GL_RED : GL_RGBA, GL_UNSIGNED_BYTE, &picture.RawData()[first]);
  glPixelStorei(GL_UNPACK_ROW_LENGTH, 0);
}

void GlTexture::Bind(const Texture& texture) {
  GlTexture& self = Of(texture);
  glBindTexture(GL_TEXTURE_2D, self.name_);
  // Only a Texture2D ever has changes.
  if (!texture.changed_.IsEmpty()) Upload(static_cast<const Texture2D&>(texture), std::exchange(texture.changed_, {}));

  const std::pair sampling(texture.Filter(), texture.WrapMode());
  if (self.sampling_ == sampling) return;
  self.sampling_ = sampling;
  const GLint filter = texture.Filter() == FilterMode::Point ? GL_NEAREST : GL_LINEAR;
  const GLint wrap = texture.WrapMode() == TextureWrapMode::Repeat ? GL_REPEAT : GL_CLAMP_TO_EDGE;
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, filter);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, filter);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, wrap);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, wrap);
}

void GlTexture::BindAsTarget(const RenderTexture& texture) {
  const GLuint framebuffer = Of(texture).framebuffer_;
  glBindFramebuffer(GL_FRAMEBUFFER, framebuffer);
  if (glCheckFramebufferStatus(GL_FRAMEBUFFER) != GL_FRAMEBUFFER_COMPLETE) {
    throw InvalidOperationError(
        Format("The driver refuses a render target of {0}x{1}", texture.Width(), texture.Height()));
  }
}

std::vector<uint8_t> GlTexture::Read(const RenderTexture& texture, PixelRect area) {
  BindAsTarget(texture);
  std::vector<uint8_t> pixels(static_cast<size_t>(area.width) * area.height * 4);
  glReadPixels(area.x, area.y, area.width, area.height, GL_RGBA, GL_UNSIGNED_BYTE, pixels.data());
  return pixels;
}

}  // namespace Engine
