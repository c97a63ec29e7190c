/*
 * Times frames with a ring of four queries, whose counters only rise and are taken modulo four.
 * With begun_ at 6 and read_ at 2 all are waiting, so BeginFrame leaves that frame untimed.
 * EndFrame reads oldest first and stops at the first unfinished query.
 */
#include "platform/render/gl/gl_frame_timer.h"

#include <GLES2/gl2ext.h>

namespace Engine {

void GlFrameTimer::BeginFrame() {
  if (measuring_ || begun_ - read_ == kInFlight) return;
  measuring_ = true;
  glBeginQuery(GL_TIME_ELAPSED_EXT, queries_[begun_++ % kInFlight]);
}

void GlFrameTimer::EndFrame() {
  if (measuring_) glEndQuery(GL_TIME_ELAPSED_EXT);
  measuring_ = false;
  for (; read_ != begun_; ++read_) {
    GLuint available = 0, nanoseconds = 0;
    glGetQueryObjectuiv(queries_[read_ % kInFlight], GL_QUERY_RESULT_AVAILABLE, &available);
    if (!available) break;
    glGetQueryObjectuiv(queries_[read_ % kInFlight], GL_QUERY_RESULT, &nanoseconds);
    // The processor changed its clock or was taken away meanwhile: the figure means nothing.
    GLint disjoint = 0;
    glGetIntegerv(GL_GPU_DISJOINT_EXT, &disjoint);
    if (!disjoint) milliseconds_ = nanoseconds / 1e6;
  }
}

}  // namespace Engine
