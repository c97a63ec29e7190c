// Keys by what they mean in the user's layout. A key that types an ASCII character has that character's lower-case
// code.
#pragma once

#include <cstdint>

#include "platform/base/enum_names.h"

namespace Engine {

// clang-format off
enum class KeyCode : int32_t {
  // KeyOf in window_events.cpp casts codes from 0 to SDLK_DELETE straight to this type, so the
  // values up to Delete must stay the ASCII ones. An enumerator without a value is one more than
  // the one before: Comma is 44, which makes Minus 45, Period 46 and Slash 47. From Keypad0, which
  // is 128, the numbers are the library's own, but Keypad1 to Keypad9 and F1 to F12 must stay
  // unbroken runs, since KeyOf adds an offset to the first of each.
  None = 0, Backspace = 8, Tab = 9, Return = 13, Escape = 27, Space = ' ', Quote = '\'',
  Comma = ',', Minus, Period, Slash,
  Alpha0 = '0', Alpha1, Alpha2, Alpha3, Alpha4, Alpha5, Alpha6, Alpha7, Alpha8, Alpha9,
  Semicolon = ';', Equals = '=', LeftBracket = '[', Backslash, RightBracket, BackQuote = '`',
  A = 'a', B, C, D, E, F, G, H, I, J, K, L, M, N, O, P, Q, R, S, T, U, V, W, X, Y, Z,
  Delete = 127,
  Keypad0, Keypad1, Keypad2, Keypad3, Keypad4, Keypad5, Keypad6, Keypad7, Keypad8, Keypad9,
  KeypadPeriod, KeypadDivide, KeypadMultiply, KeypadMinus, KeypadPlus, KeypadEnter,
  UpArrow, DownArrow, RightArrow, LeftArrow, Insert, Home, End, PageUp, PageDown,
  F1, F2, F3, F4, F5, F6, F7, F8, F9, F10, F11, F12,
  LeftShift, RightShift, LeftControl, RightControl, LeftAlt, RightAlt, LeftCommand, RightCommand,
};
// Holds the same enumerators in the same order as above; a key that is added there belongs here
// too.
LUMO_ENUM_NAMES(KeyCode,
  None, Backspace, Tab, Return, Escape, Space, Quote, Comma, Minus, Period, Slash,
  Alpha0, Alpha1, Alpha2, Alpha3, Alpha4, Alpha5, Alpha6, Alpha7, Alpha8, Alpha9,
  Semicolon, Equals, LeftBracket, Backslash, RightBracket, BackQuote,
  A, B, C, D, E, F, G, H, I, J, K, L, M, N, O, P, Q, R, S, T, U, V, W, X, Y, Z, Delete,
  Keypad0, Keypad1, Keypad2, Keypad3, Keypad4, Keypad5, Keypad6, Keypad7, Keypad8, Keypad9,
  KeypadPeriod, KeypadDivide, KeypadMultiply, KeypadMinus, KeypadPlus, KeypadEnter,
  UpArrow, DownArrow, RightArrow, LeftArrow, Insert, Home, End, PageUp, PageDown,
  F1, F2, F3, F4, F5, F6, F7, F8, F9, F10, F11, F12,
  LeftShift, RightShift, LeftControl, RightControl, LeftAlt, RightAlt, LeftCommand, RightCommand)
// clang-format on

}  // namespace Engine
