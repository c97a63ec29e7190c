// The events that a window would deliver. They take effect in the next frame that the test steps.
#pragma once

#include <initializer_list>
#include <string>

#include "platform/input/input.h"

namespace Testing {

namespace Mouse {

void MoveTo(Engine::Vector2 position);
// These move there first.
void Press(Engine::Vector2 position, int32_t button = 0);
void Release(Engine::Vector2 position, int32_t button = 0);
void Click(Engine::Vector2 position, int32_t button = 0);
// Positive away from the user.
void Scroll(Engine::Vector2 position, float notches);

}  // namespace Mouse

namespace Finger {

void Press(int32_t finger, Engine::Vector2 position);
void MoveTo(int32_t finger, Engine::Vector2 position);
void Release(int32_t finger, Engine::Vector2 position);

}  // namespace Finger

namespace Keyboard {

void Press(Engine::KeyCode key);
void Release(Engine::KeyCode key);
// Presses and releases the key while the modifiers are held.
void Hit(Engine::KeyCode key, std::initializer_list<Engine::KeyCode> modifiers = {});
void Type(std::string text);
// What an input method shows before it commits.
void Compose(std::string text);

}  // namespace Keyboard

}  // namespace Testing
