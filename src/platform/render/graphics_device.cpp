#include "platform/render/graphics_device.h"

#include "platform/render/gl/gl_context.h"

namespace Engine {

std::string GraphicsDevice::Name() {
  const GLubyte* name = GlContext::Exists() ? glGetString(GL_RENDERER) : nullptr;
  return name ? reinterpret_cast<const char*>(name) : "";
}

}  // namespace Engine
