// The driver's side of a Shader.
#pragma once

#include <array>
#include <optional>
#include <string>
#include <vector>

#include "platform/render/gl/gl_context.h"
#include "platform/render/shader.h"

namespace Engine {

class GlProgram : public GpuObject {
 public:
  struct Variant {
    GLuint name = 0;
    GLint world_to_clip, object_to_world, time, alpha_cutoff, clip_rect, clip_softness;
    // In the order of Shader::Properties().
    std::vector<GLint> properties;
  };

  // The `masking` variant also drops faint pixels and fades at the clip rectangle, which costs time. Throws when the
  // GLSL is faulty.
  static const Variant& Compile(const Shader& shader, bool masking);
  // Null for a faulty shader, whose error is logged the first time.
  static const Variant* TryCompile(const Shader& shader, bool masking);

  GlProgram() : GpuObject(GlContext::Require()) {}
  ~GlProgram() override;

 private:
  static GlProgram& Of(const Shader& shader);
  static Variant Link(const Shader& shader, bool masking);

  std::array<std::optional<Variant>, 2> variants_;
  bool faulty_ = false;
};

}  // namespace Engine
