/*
 * Answers questions about the display from the current window if there is one, and otherwise from
 * values kept in ScreenState. Setters write the state first and then pass the change on to a
 * window, so they work without one too. The render scale and the frame interval are only held
 * here, within their limits, for others to read.
 */
#include "platform/render/screen.h"

#include <algorithm>
#include <cmath>

#include "platform/base/errors.h"
#include "platform/base/format.h"
#include "platform/render/texture.h"
#include "platform/render/window.h"
#include "platform/scene/time.h"
#include "platform/scene/world.h"

namespace Engine {
namespace {

constexpr float kUsualDpi = 96;
constexpr float kMinRenderScale = 0.05f;

struct ScreenState {
  // Counts only while there is no window.
  Vector2Int size{1280, 720};
  bool full_screen = false;
  Vector2 render_scale{1, 1};
  int32_t render_frame_interval = 1;
};

ScreenState& State() { return World::Get<ScreenState>(); }

Vector2Int PixelSize() { return Window::Current() ? Window::Current()->Size() : State().size; }

// Gives 0.05 for 0 and 1 for 2. NaN becomes 1, because fmin returns its other argument.
float HoldScale(float scale) { return std::fmax(std::fmin(scale, 1.0f), kMinRenderScale); }

}  // namespace

int32_t Screen::Width() { return PixelSize().x; }
int32_t Screen::Height() { return PixelSize().y; }
Vector2 Screen::Size() { return PixelSize().ToFloat(); }
std::string Screen::CurrentResolution() { return Format("{0} x {1}", Width(), Height()); }
Rect Screen::SafeArea() { return {0, 0, Size().x, Size().y}; }
bool Screen::FullScreen() { return State().full_screen; }

// No window, zero, a negative value, NaN and infinity all end in the usual value.
float Screen::Dpi() {
  const float dpi = Window::Current() ? Window::Current()->Dpi() : 0;
  return dpi > 0 && std::isfinite(dpi) ? dpi : kUsualDpi;
}

// FullScreen() reports this stored wish and does not ask the window.
void Screen::SetFullScreen(bool full_screen) {
  State().full_screen = full_screen;
  if (Window* window = Window::Current()) window->SetFullScreen(full_screen);
}

void Screen::SetResolution(int32_t width, int32_t height, bool full_screen) {
  // Checked before anything is stored, so a refused size leaves the state and the window as they
  // were.
  if (std::min(width, height) < 1 || std::max(width, height) > Texture::kMaxSize) {
    throw ArgumentError(Format("The screen cannot be {0}x{1}", width, height));
  }
  State().size = {width, height};
  SetFullScreen(full_screen);
  if (Window* window = Window::Current()) window->Resize(width, height);
}

void RenderScale::ResizeBuffers(float width_scale, float height_scale) {
  State().render_scale = {HoldScale(width_scale), HoldScale(height_scale)};
}

float RenderScale::WidthScaleFactor() { return State().render_scale.x; }
float RenderScale::HeightScaleFactor() { return State().render_scale.y; }

int32_t OnDemandRendering::RenderFrameInterval() { return State().render_frame_interval; }
void OnDemandRendering::SetRenderFrameInterval(int32_t interval) {
  // At least 1, since WillCurrentFrameRender divides by it.
  State().render_frame_interval = std::max(interval, 1);
}
// An interval of 3 draws frames 0, 3, 6 and so on.
bool OnDemandRendering::WillCurrentFrameRender() { return Time::FrameCount() % RenderFrameInterval() == 0; }

}  // namespace Engine
