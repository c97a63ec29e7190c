// What the window system says of touch input and of the on-screen keyboard. Without a window there is neither.
#pragma once

namespace Engine {

class TouchScreen {
 public:
  // Always true of a phone.
  static bool IsSupported();
  static bool HasKeyboard();
  static bool IsKeyboardVisible();
};

}  // namespace Engine
