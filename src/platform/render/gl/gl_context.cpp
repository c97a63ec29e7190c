/*
 * Tracks the current OpenGL context by a flag and a serial number that rises with each adoption.
 * An object carries the serial it was made under, which lets Holds tell whether its names still
 * mean anything. Discard queues names of the present context and drops those of an earlier one;
 * DeleteDiscarded empties the queue and needs the context to be current.
 */
#include "platform/render/gl/gl_context.h"

#include <utility>

#define EGL_NO_X11
#include <EGL/egl.h>
#include <EGL/eglext.h>

#include "platform/base/errors.h"
#include "platform/base/format.h"

namespace Engine {
namespace {

struct ContextState {
  bool exists = false;
  uint32_t serial = 0;
  EGLDisplay display = EGL_NO_DISPLAY;
  EGLContext off_screen = EGL_NO_CONTEXT;
  std::vector<std::pair<GlContext::Kind, GLuint>> discarded;
};

// Never destroyed: textures held by other statics report here as the process ends.
ContextState& State() {
  static auto& state = *new ContextState;
  return state;
}

// eglGetError speaks of the latest EGL call on the thread, so each step is checked before the next
// is made.
void Check(bool succeeded, std::string_view step) {
  if (succeeded) return;
  throw InvalidOperationError(Format("Cannot draw off screen: {0} failed with EGL error {1}", step, eglGetError()));
}

// Throws at the first failing step, before Require sets the flag, so the next Require tries again.
// eglBindAPI has to precede eglCreateContext, which makes a context for the API then bound.
void MakeOffScreenContext(ContextState& state) {
  state.display = eglGetPlatformDisplay(EGL_PLATFORM_SURFACELESS_MESA, EGL_DEFAULT_DISPLAY, nullptr);
  if (state.display == EGL_NO_DISPLAY) state.display = eglGetDisplay(EGL_DEFAULT_DISPLAY);
  Check(eglInitialize(state.display, nullptr, nullptr), "opening the driver");
  Check(eglBindAPI(EGL_OPENGL_ES_API), "choosing OpenGL ES");
  const EGLint attributes[] = {EGL_CONTEXT_MAJOR_VERSION, 3, EGL_NONE};
  // No surface is ever attached, so no config is needed; all drawing must go to framebuffer
  // objects.
  state.off_screen = eglCreateContext(state.display, EGL_NO_CONFIG_KHR, EGL_NO_CONTEXT, attributes);
  Check(state.off_screen != EGL_NO_CONTEXT, "making a context");
  Check(eglMakeCurrent(state.display, EGL_NO_SURFACE, EGL_NO_SURFACE, state.off_screen), "using the context");
}

}  // namespace

bool GlContext::Exists() { return State().exists; }

uint32_t GlContext::Require() {
  if (!State().exists) {
    MakeOffScreenContext(State());
    AdoptCurrent();
  }
  return State().serial;
}

bool GlContext::Holds(const GpuObject* object) { return object && State().exists && object->context == State().serial; }

bool GlContext::HasExtension(std::string_view name) {
  Require();
  GLint count = 0;
  glGetIntegerv(GL_NUM_EXTENSIONS, &count);
  for (GLint i = 0; i < count; ++i) {
    if (name == reinterpret_cast<const char*>(glGetStringi(GL_EXTENSIONS, i))) return true;
  }
  return false;
}

void GlContext::Abandon() {
  ContextState& state = State();
  if (state.off_screen != EGL_NO_CONTEXT) {
    // A context that is still current would outlive eglDestroyContext, so it is released first.
    eglMakeCurrent(state.display, EGL_NO_SURFACE, EGL_NO_SURFACE, EGL_NO_CONTEXT);
    eglDestroyContext(state.display, std::exchange(state.off_screen, EGL_NO_CONTEXT));
  }
  state.exists = false;
  // The names die with their context. If kept, they could delete objects of the next one that were
  // given the same numbers.
  state.discarded.clear();
}

void GlContext::AdoptCurrent() {
  State().exists = true;
  ++State().serial;
  // The default of 4 would make the driver read a row of 5 one-byte pixels as 8 bytes. The setting
  // belongs to the context, so each new one needs it.
  glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
}

void GlContext::Discard(const GpuObject& owner, Kind kind, GLuint name) {
  if (name != 0 && Holds(&owner)) State().discarded.emplace_back(kind, name);
}

void GlContext::DeleteDiscarded() {
  for (const auto& [kind, name] : State().discarded) {
    switch (kind) {
      case Kind::Texture: glDeleteTextures(1, &name); break;
      case Kind::Framebuffer: glDeleteFramebuffers(1, &name); break;
      case Kind::Renderbuffer: glDeleteRenderbuffers(1, &name); break;
      case Kind::Buffer: glDeleteBuffers(1, &name); break;
      case Kind::VertexArray: glDeleteVertexArrays(1, &name); break;
      case Kind::Program: glDeleteProgram(name); break;
    }
  }
  State().discarded.clear();
}

}  // namespace Engine
