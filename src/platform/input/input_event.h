// One thing that the user did. The window delivers these, and tests inject the very same.
#pragma once

#include <cstdint>
#include <string>

#include "platform/base/vector.h"
#include "platform/input/key_code.h"

namespace Engine {

struct InputEvent {
  enum class Kind {
    MouseMove,    // position
    MouseDown,    // position, button
    MouseUp,      // position, button
    MouseWheel,   // scroll
    TouchDown,    // position, finger
    TouchMove,    // position, finger
    TouchUp,      // position, finger
    KeyDown,      // key; comes again while the key is held
    KeyUp,        // key
    Text,         // text: typed, or committed by an input method
    Composition,  // text: what an input method is still composing; empty when it has finished
  };

  Kind kind = Kind::MouseMove;
  // Screen pixels from the lower left corner.
  Vector2 position;
  // 0 is the left button, 1 the right, 2 the middle.
  int32_t button = 0;
  int32_t finger = 0;
  // In notches; y is positive away from the user.
  Vector2 scroll;
  KeyCode key = KeyCode::None;
  std::string text;

  // Filled in by Input: the modifiers held when the event happened. The command key counts as control.
  bool shift = false;
  bool control = false;
  bool alt = false;
};

}  // namespace Engine
