/*
 * Asks SDL anew at each call, and only once there is a window; without one, a mobile device alone
 * still counts as supporting touch.
 */
#include "platform/input/touch_screen.h"

#include <SDL.h>

#include "platform/base/device.h"
#include "platform/render/window.h"

namespace Engine {

bool TouchScreen::IsSupported() { return Device::IsMobile() || (Window::Current() && SDL_GetNumTouchDevices() > 0); }

bool TouchScreen::HasKeyboard() { return Window::Current() && SDL_HasScreenKeyboardSupport(); }

bool TouchScreen::IsKeyboardVisible() { return HasKeyboard() && SDL_IsScreenKeyboardShown(SDL_GetKeyboardFocus()); }

}  // namespace Engine
