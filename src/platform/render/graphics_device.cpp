#include "platform/render/graphics_device.h"

#include "platform/render/gl/gl_context.h"

namespace Engine {
namespace {

std::string DriverText(GLenum which) {
  const GLubyte* text = GlContext::Exists() ? glGetString(which) : nullptr;
  return text ? reinterpret_cast<const char*>(text) : "";
}

}  // namespace

std::string GraphicsDevice::Name() { return DriverText(GL_RENDERER); }

std::string GraphicsDevice::Vendor() { return DriverText(GL_VENDOR); }

std::string GraphicsDevice::Version() { return DriverText(GL_VERSION); }

bool GraphicsDevice::HasExtension(std::string_view name) {
  return GlContext::Exists() && GlContext::HasExtension(name);
}

}  // namespace Engine
