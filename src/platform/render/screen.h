// The window, or what stands for it when there is no display. Pixels count from the lower left corner.
#pragma once

#include <cstdint>
#include <string>

#include "platform/base/rect.h"
#include "platform/base/vector.h"

namespace Engine {

class Screen {
 public:
  static int32_t Width();
  static int32_t Height();
  static Vector2 Size();
  // Such as "1280 x 720".
  static std::string CurrentResolution();
  static Rect SafeArea();
  static float Dpi();
  // On a desk the window stands for the whole screen of a phone, and stays a window.
  static bool FullScreen();
  static void SetFullScreen(bool full_screen);
  static void SetResolution(int32_t width, int32_t height, bool full_screen = false);
};

// Cameras that allow it draw at this fraction of the screen's size and are stretched to fit.
class RenderScale {
 public:
  // Each is held to 0.05..1.
  static void ResizeBuffers(float width_scale, float height_scale);
  static float WidthScaleFactor();
  static float HeightScaleFactor();
};

// Saves power by drawing only every n-th frame; everything else runs in each.
class OnDemandRendering {
 public:
  static int32_t RenderFrameInterval();
  static void SetRenderFrameInterval(int32_t interval);
  static bool WillCurrentFrameRender();
};

}  // namespace Engine
