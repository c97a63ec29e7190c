// The window, or what stands for it when there is no display. Pixels count from the lower left corner.
#pragma once

#include <cstdint>

#include "platform/base/rect.h"
#include "platform/base/vector.h"

namespace Engine {

class Screen {
 public:
  static int32_t Width();
  static int32_t Height();
  static Vector2 Size();
  static Rect SafeArea();
  static float Dpi();
  static bool FullScreen();
  static void SetFullScreen(bool full_screen);
  static void SetResolution(int32_t width, int32_t height, bool full_screen = false);
};

}  // namespace Engine
