// The process's one OpenGL ES 3 context: the window's while there is a window, else one made off screen on first need.
#pragma once

#include <cstdint>
#include <string_view>
#include <vector>

#include <GLES3/gl3.h>

#include "platform/render/gpu_object.h"

namespace Engine {

class GlContext {
 public:
  enum class Kind { Texture, Framebuffer, Renderbuffer, Buffer, VertexArray, Program };

  static bool Exists();
  // Makes the off-screen context if there is none, and returns the context's serial number.
  static uint32_t Require();
  static bool Holds(const GpuObject* object);
  static bool HasExtension(std::string_view name);

  // Called before a window makes its context, and before it destroys it: all objects of the present one are lost.
  static void Abandon();
  // The window has made its context current.
  static void AdoptCurrent();

  // Objects may die at any time, also after the driver has shut down; they are deleted when it is next in use.
  static void Discard(const GpuObject& owner, Kind kind, GLuint name);
  static void DeleteDiscarded();
};

}  // namespace Engine
