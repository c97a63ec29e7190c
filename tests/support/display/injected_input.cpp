/*
 * Turns short calls for a mouse, fingers and a keyboard into events for Input::Inject. Nothing
 * here remembers what is held down, so a test that presses has to send the matching release
 * itself. The mouse calls that press, release or scroll send a move first, while a finger's events
 * carry their position alone.
 */
#include "tests/support/display/injected_input.h"

namespace Testing {

using Engine::Input;
using Engine::KeyCode;
using Engine::Vector2;
using Kind = Engine::InputEvent::Kind;

void Mouse::MoveTo(Vector2 position) { Input::Inject({.kind = Kind::MouseMove, .position = position}); }

void Mouse::Press(Vector2 position, int32_t button) {
  MoveTo(position);
  Input::Inject({.kind = Kind::MouseDown, .position = position, .button = button});
}

void Mouse::Release(Vector2 position, int32_t button) {
  MoveTo(position);
  Input::Inject({.kind = Kind::MouseUp, .position = position, .button = button});
}

void Mouse::Click(Vector2 position, int32_t button) {
  Press(position, button);
  Release(position, button);
}

void Mouse::Scroll(Vector2 position, float notches) {
  MoveTo(position);
  // This event has no position of its own, so the move before it is what says where the wheel
  // turns.
  Input::Inject({.kind = Kind::MouseWheel, .scroll = {0, notches}});
}

void Finger::Press(int32_t finger, Vector2 position) {
  Input::Inject({.kind = Kind::TouchDown, .position = position, .finger = finger});
}
void Finger::MoveTo(int32_t finger, Vector2 position) {
  Input::Inject({.kind = Kind::TouchMove, .position = position, .finger = finger});
}
void Finger::Release(int32_t finger, Vector2 position) {
  Input::Inject({.kind = Kind::TouchUp, .position = position, .finger = finger});
}

void Keyboard::Press(KeyCode key) { Input::Inject({.kind = Kind::KeyDown, .key = key}); }
void Keyboard::Release(KeyCode key) { Input::Inject({.kind = Kind::KeyUp, .key = key}); }

// With one modifier, the events are modifier down, key down, key up, modifier up. Several
// modifiers are released in the order in which they were pressed.
void Keyboard::Hit(KeyCode key, std::initializer_list<KeyCode> modifiers) {
  for (KeyCode modifier : modifiers) Press(modifier);
  Press(key);
  Release(key);
  for (KeyCode modifier : modifiers) Release(modifier);
}

void Keyboard::Type(std::string text) { Input::Inject({.kind = Kind::Text, .text = std::move(text)}); }
void Keyboard::Compose(std::string text) { Input::Inject({.kind = Kind::Composition, .text = std::move(text)}); }

}  // namespace Testing
