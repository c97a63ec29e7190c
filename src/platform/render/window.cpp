/*
 * Opens the program's one SDL window with an OpenGL ES 3 context, and converts between its points
 * and its pixels. The constructor needs its order: hints, video, context attributes, window,
 * context. A failure in video, window or context ends in one exception after cleaning up. SDL
 * measures the window in points from the top, while Size and screen positions are in pixels, with
 * y running up from the bottom.
 */
#include "platform/render/window.h"

#include <cmath>

#include <SDL.h>

#include "platform/base/errors.h"
#include "platform/base/format.h"
#include "platform/render/gl/gl_context.h"

namespace Engine {
namespace {

Window* current = nullptr;

// SDL chooses the window's pixel format by these, so they must be set before the window is
// created. Eight stencil bits are needed to hold the 0x80 that sprite masks write.
void AskForGles3() {
  SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
  SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
  SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 0);
  for (SDL_GLattr channel : {SDL_GL_RED_SIZE, SDL_GL_GREEN_SIZE, SDL_GL_BLUE_SIZE, SDL_GL_STENCIL_SIZE}) {
    SDL_GL_SetAttribute(channel, 8);
  }
  SDL_GL_SetAttribute(SDL_GL_DEPTH_SIZE, 24);
}

// With no display SDL falls back on a driver whose windows nobody sees.
bool StartVideo() {
  if (SDL_InitSubSystem(SDL_INIT_VIDEO) != 0) return false;
  const std::string_view driver = SDL_GetCurrentVideoDriver();
  if (driver != "offscreen" && driver != "dummy") return true;
  // Gives the constructor a reason to report, as SDL itself saw no failure.
  SDL_SetError("there is no display");
  return false;
}

}  // namespace

Window* Window::Current() { return current; }

Window::Window(const std::string& title, int32_t width, int32_t height) {
  if (current) throw InvalidOperationError("There is a window already");
  // Input tells touches from the mouse itself, and the click that focuses the window counts.
  SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0");
  SDL_SetHint(SDL_HINT_MOUSE_FOCUS_CLICKTHROUGH, "1");
  SDL_SetHint(SDL_HINT_VIDEO_ALLOW_SCREENSAVER, "1");
  SDL_SetHint(SDL_HINT_VIDEO_X11_NET_WM_BYPASS_COMPOSITOR, "0");
  if (StartVideo()) {
    GlContext::Abandon();
    AskForGles3();
    window_ = SDL_CreateWindow(title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, width, height,
                               SDL_WINDOW_OPENGL | SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI);
  }
  if (window_) context_ = SDL_GL_CreateContext(window_);
  if (!context_) {
    // Copied before Close, whose SDL calls could replace the message. Close is called by hand
    // because a constructor that throws runs no destructor.
    const std::string reason = SDL_GetError();
    Close();
    throw InvalidOperationError(Format("Cannot open a window: {0}", reason));
  }
  SDL_GL_SetSwapInterval(1);
  SDL_StopTextInput();
  GlContext::AdoptCurrent();
  current = this;
}

Window::~Window() {
  current = nullptr;
  GlContext::Abandon();
  Close();
}

void Window::Close() {
  if (context_) SDL_GL_DeleteContext(context_);
  if (window_) SDL_DestroyWindow(window_);
  SDL_QuitSubSystem(SDL_INIT_VIDEO);
}

Vector2Int Window::Size() const {
  int width = 0, height = 0;
  SDL_GL_GetDrawableSize(window_, &width, &height);
  return {std::max(width, 1), std::max(height, 1)};
}

float Window::PixelsPerPoint() const {
  int points = 0;
  SDL_GetWindowSize(window_, &points, nullptr);
  return static_cast<float>(Size().x) / static_cast<float>(std::max(points, 1));
}

Vector2 Window::PointToScreen(Vector2 point) const {
  // With 2 pixels to the point and a height of 1440, point (100, 50) becomes (200, 1340).
  point = point * PixelsPerPoint();
  return {point.x, static_cast<float>(Size().y) - point.y};
}

Vector2 Window::ScreenToPoint(Vector2 position) const {
  return Vector2{position.x, static_cast<float>(Size().y) - position.y} / PixelsPerPoint();
}

void Window::Resize(int32_t width, int32_t height) {
  // The size comes in pixels but SDL takes points: at 2 pixels to the point, 1280 becomes 640.
  const auto points = [scale = PixelsPerPoint()](int32_t pixels) {
    return static_cast<int>(std::lround(static_cast<float>(pixels) / scale));
  };
  SDL_SetWindowSize(window_, points(width), points(height));
}

float Window::Dpi() const {
  float dpi = 0;
  // The diagonal DPI, or 0 when SDL cannot tell.
  return SDL_GetDisplayDPI(SDL_GetWindowDisplayIndex(window_), &dpi, nullptr, nullptr) == 0 ? dpi : 0;
}

int32_t Window::RefreshRate() const {
  SDL_DisplayMode mode{};
  SDL_GetCurrentDisplayMode(SDL_GetWindowDisplayIndex(window_), &mode);
  // SDL reports 0 for an unknown rate, and a failed call leaves the 0 that mode started with.
  return mode.refresh_rate > 0 ? mode.refresh_rate : 60;
}

bool Window::IsMinimized() const { return (SDL_GetWindowFlags(window_) & SDL_WINDOW_MINIMIZED) != 0; }

void Window::SetFullScreen([[maybe_unused]] bool full_screen) {
#ifdef __ANDROID__
  SDL_SetWindowFullscreen(window_, full_screen ? SDL_WINDOW_FULLSCREEN_DESKTOP : 0);
#endif
}

void Window::Present() { SDL_GL_SwapWindow(window_); }

}  // namespace Engine
