// Sends a DrawList to the driver: one upload of its vertices, then one draw call for each batch.
#pragma once

#include <array>
#include <optional>

#include "platform/render/draw_list.h"
#include "platform/render/frame_stats.h"
#include "platform/render/gl/gl_context.h"
#include "platform/render/texture.h"

namespace Engine {

class GlPainter : public GpuObject {
 public:
  struct Pass {
    // Null for the window.
    const RenderTexture* target = nullptr;
    PixelRect viewport;
    // Depth and stencil are always cleared.
    std::optional<Color> clear;
    Matrix4 world_to_clip;
    float time = 0;
  };

  GlPainter();
  ~GlPainter() override;

  void Draw(const Pass& pass, const DrawList& list, DrawCounts& counts);

 private:
  enum Buffer { kPlainVertices, kFullVertices, kIndices, kBufferCount };

  std::array<GLuint, kBufferCount> buffers_{};
  // Indexed by Batch::full_vertices.
  std::array<GLuint, 2> arrays_{};
};

}  // namespace Engine
