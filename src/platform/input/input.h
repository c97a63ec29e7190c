// The mouse, touches and keys as they are in this frame. Events take effect at the start of the frame after they came.
//
// A press and its release may fall into one frame: both the "Down" and the "Up" query are true then. Whoever needs
// their order reads Events(). The first finger also acts as the left mouse button in the queries, but not in Events().
#pragma once

#include <cstdint>
#include <span>
#include <string>

#include "platform/base/rect.h"
#include "platform/input/input_event.h"

namespace Engine {

enum class TouchPhase { Began, Moved, Stationary, Ended };
LUMO_ENUM_NAMES(TouchPhase, Began, Moved, Stationary, Ended)

struct Touch {
  int32_t FingerId = 0;
  Vector2 Position;
  Vector2 DeltaPosition;
  TouchPhase Phase = TouchPhase::Began;
};

class Input {
 public:
  static void Inject(InputEvent event);
  // This frame's events, in order.
  static std::span<const InputEvent> Events();

  static Vector3 MousePosition();
  static Vector2 MouseScrollDelta();
  static bool GetMouseButton(int32_t button);
  static bool GetMouseButtonDown(int32_t button);
  static bool GetMouseButtonUp(int32_t button);

  static int32_t TouchCount();
  static Touch GetTouch(int32_t index);
  // When off, fingers beyond the first are ignored.
  static bool MultiTouchEnabled();
  static void SetMultiTouchEnabled(bool enabled);

  static bool GetKey(KeyCode key);
  static bool GetKeyDown(KeyCode key);
  static bool GetKeyUp(KeyCode key);
  static bool AnyKey();
  static bool AnyKeyDown();

  // Turns on text events, the input method and any on-screen keyboard. Call again when the caret, a rectangle in screen
  // pixels, moves: the input method's candidates appear beside it.
  static void StartTextEntry(Rect caret);
  static void StopTextEntry();
  // The text of this frame's Text events.
  static std::string InputString();
  static std::string CompositionString();
};

// The system's clipboard; without a window, one of our own.
class Clipboard {
 public:
  static std::string Text();
  static void SetText(const std::string& text);
};

}  // namespace Engine
