// Measures how long the graphics processor takes over each frame, without ever waiting for it.
#pragma once

#include <array>

#include "platform/render/gl/gl_context.h"

namespace Engine {

// Its queries go with the context.
class GlFrameTimer {
 public:
  static bool IsSupported() { return GlContext::HasExtension("GL_EXT_disjoint_timer_query"); }

  GlFrameTimer() { glGenQueries(kInFlight, queries_.data()); }

  void BeginFrame();
  void EndFrame();
  // Of the latest frame that has finished; 0 before the first.
  double Milliseconds() const { return milliseconds_; }

 private:
  static constexpr uint32_t kInFlight = 4;

  std::array<GLuint, kInFlight> queries_{};
  uint32_t begun_ = 0;
  uint32_t read_ = 0;
  bool measuring_ = false;
  double milliseconds_ = 0;
};

}  // namespace Engine
