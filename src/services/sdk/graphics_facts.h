// What the SDK is told about graphics. But for the name and the vendor they describe the renderer, which asks every
// driver for OpenGL ES 3.0 and uses nothing beyond it; asking the driver itself would start it in a run that draws
// nothing.
#pragma once

#include "platform/base/json.h"
#include "platform/render/graphics_device.h"

namespace brisvanegame {

// As user properties of the analytics.
inline Engine::Json GraphicsProperties() {
  return {{"kq__graphics_shader_level", 35},           {"kq__graphics_device_type", "OpenGLES3"},
          {"kq__graphics_api_version", "OpenGLES3_0"}, {"kq__graphics_ASTC_4x4", false},
          {"kq__graphics_ASTC_HDR_4x4", false},        {"kq__graphics_supports_ray_tracing", false}};
}

inline Engine::Json GraphicsDeviceFacts() {
  return {{"name", Engine::GraphicsDevice::Name()},
          {"vendor", Engine::GraphicsDevice::Vendor()},
          {"version", "OpenGL ES 3.0"}};
}

}  // namespace brisvanegame
