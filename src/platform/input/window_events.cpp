#include "platform/input/window_events.h"

#include <algorithm>
#include <optional>
#include <utility>

#include <SDL.h>

#include "platform/input/input.h"
#include "platform/render/window.h"
#include "platform/scene/application.h"

namespace Engine {
namespace {

using Kind = InputEvent::Kind;

constexpr std::pair<SDL_Keycode, KeyCode> kKeys[] = {{SDLK_KP_0, KeyCode::Keypad0},
                                                     {SDLK_KP_PERIOD, KeyCode::KeypadPeriod},
                                                     {SDLK_KP_DIVIDE, KeyCode::KeypadDivide},
                                                     {SDLK_KP_MULTIPLY, KeyCode::KeypadMultiply},
                                                     {SDLK_KP_MINUS, KeyCode::KeypadMinus},
                                                     {SDLK_KP_PLUS, KeyCode::KeypadPlus},
                                                     {SDLK_KP_ENTER, KeyCode::KeypadEnter},
                                                     {SDLK_UP, KeyCode::UpArrow},
                                                     {SDLK_DOWN, KeyCode::DownArrow},
                                                     {SDLK_RIGHT, KeyCode::RightArrow},
                                                     {SDLK_LEFT, KeyCode::LeftArrow},
                                                     {SDLK_INSERT, KeyCode::Insert},
                                                     {SDLK_HOME, KeyCode::Home},
                                                     {SDLK_END, KeyCode::End},
                                                     {SDLK_PAGEUP, KeyCode::PageUp},
                                                     {SDLK_PAGEDOWN, KeyCode::PageDown},
                                                     {SDLK_LSHIFT, KeyCode::LeftShift},
                                                     {SDLK_RSHIFT, KeyCode::RightShift},
                                                     {SDLK_LCTRL, KeyCode::LeftControl},
                                                     {SDLK_RCTRL, KeyCode::RightControl},
                                                     {SDLK_LALT, KeyCode::LeftAlt},
                                                     {SDLK_RALT, KeyCode::RightAlt},
                                                     {SDLK_LGUI, KeyCode::LeftCommand},
                                                     {SDLK_RGUI, KeyCode::RightCommand},
                                                     {SDLK_AC_BACK, KeyCode::Escape}};

KeyCode KeyOf(SDL_Keycode code) {
  const auto after = [code](KeyCode first, SDL_Keycode first_code) {
    return static_cast<KeyCode>(static_cast<int32_t>(first) + (code - first_code));
  };
  if (code >= 0 && code <= SDLK_DELETE) return static_cast<KeyCode>(code);
  if (code >= SDLK_F1 && code <= SDLK_F12) return after(KeyCode::F1, SDLK_F1);
  if (code >= SDLK_KP_1 && code <= SDLK_KP_9) return after(KeyCode::Keypad1, SDLK_KP_1);
  const auto found = std::ranges::find(kKeys, code, &std::pair<SDL_Keycode, KeyCode>::first);
  return found == std::end(kKeys) ? KeyCode::None : found->second;
}

void HandleKey(const SDL_KeyboardEvent& event) {
  KeyCode key = KeyOf(event.keysym.sym);
  // Shortcuts must work in a layout without Latin letters too: there the key's place counts.
  if (const SDL_Scancode place = event.keysym.scancode;
      key == KeyCode::None && place >= SDL_SCANCODE_A && place <= SDL_SCANCODE_Z) {
    key = KeyOf(SDLK_a + (place - SDL_SCANCODE_A));
  }
  if (key != KeyCode::None)
    Input::Inject({.kind = event.type == SDL_KEYDOWN ? Kind::KeyDown : Kind::KeyUp, .key = key});
}

// X11 sends the key of a shortcut as a text too, right after it, if it is a digit or the layout is not Latin. What an
// input method commits while control is held is meant as a text.
bool IsShortcut(const SDL_Event& event) {
  const SDL_Keysym& key = event.key.keysym;
  return event.type == SDL_KEYDOWN && key.scancode < SDL_SCANCODE_LCTRL && (key.mod & (KMOD_CTRL | KMOD_GUI)) != 0 &&
         !(key.mod & KMOD_ALT) && Input::CompositionString().empty();
}

// The middle of the pixel, so that the top row is inside the screen.
Vector2 PositionOf(const Window& window, int32_t x, int32_t y) {
  return window.PointToScreen(Vector2Int{x, y}.ToFloat() + Vector2{0.5f, 0.5f});
}

// In the order of their numbers for Input.
constexpr uint8_t kButtons[] = {SDL_BUTTON_LEFT, SDL_BUTTON_RIGHT, SDL_BUTTON_MIDDLE};

}  // namespace

void WindowEvents::SetButton(uint8_t button, bool down, Vector2 position) {
  const auto found = std::ranges::find(kButtons, button);
  if (found == std::end(kButtons)) return;
  const uint32_t bit = SDL_BUTTON(button);
  // SDL loses the press that follows a lost release, and a quick click may be over by now.
  if (!down && !(held_ & bit)) SetButton(button, true, position);
  held_ = down ? held_ | bit : held_ & ~bit;
  Input::Inject({.kind = down ? Kind::MouseDown : Kind::MouseUp,
                 .position = position,
                 .button = static_cast<int32_t>(found - kButtons)});
}

void WindowEvents::HandleTouch(const Window& window, const SDL_Event& event) {
  // A trackpad reports fingers too, but moves the mouse with them.
  if (SDL_GetTouchDeviceType(event.tfinger.touchId) != SDL_TOUCH_DEVICE_DIRECT) return;
  auto finger = std::ranges::find(fingers_, std::optional<int64_t>(event.tfinger.fingerId));
  if (finger == fingers_.end()) {
    if (event.type != SDL_FINGERDOWN) return;
    finger = std::ranges::find(fingers_, std::optional<int64_t>());
    if (finger == fingers_.end()) finger = fingers_.emplace(finger);
    *finger = event.tfinger.fingerId;
  }
  Input::Inject({.kind = event.type == SDL_FINGERDOWN ? Kind::TouchDown
                         : event.type == SDL_FINGERUP ? Kind::TouchUp
                                                      : Kind::TouchMove,
                 .position = Vector2{event.tfinger.x, 1 - event.tfinger.y} * window.Size().ToFloat(),
                 .finger = static_cast<int32_t>(finger - fingers_.begin())});
  if (event.type == SDL_FINGERUP) finger->reset();
}

void WindowEvents::Pump(const Window& window) {
  // A window that loses the focus during a drag never hears of the release. The system is asked before the events are
  // read, so that a release that is still among them does not count twice.
  const bool asks = (held_ | SDL_GetMouseState(nullptr, nullptr)) != 0;
  const uint32_t pressed = asks ? SDL_GetGlobalMouseState(nullptr, nullptr) : 0;
  uint32_t lost = held_ & ~pressed;
  bool after_shortcut = false;
  for (SDL_Event event; SDL_PollEvent(&event); after_shortcut = IsShortcut(event)) {
    switch (event.type) {
      case SDL_MOUSEMOTION:
        Input::Inject({.kind = Kind::MouseMove, .position = PositionOf(window, event.motion.x, event.motion.y)});
        break;
      case SDL_MOUSEBUTTONDOWN:
      case SDL_MOUSEBUTTONUP:
        lost &= ~SDL_BUTTON(event.button.button);
        SetButton(event.button.button, event.type == SDL_MOUSEBUTTONDOWN,
                  PositionOf(window, event.button.x, event.button.y));
        break;
      case SDL_MOUSEWHEEL:
        Input::Inject({.kind = Kind::MouseWheel, .scroll = {event.wheel.preciseX, event.wheel.preciseY}});
        break;
      case SDL_FINGERDOWN:
      case SDL_FINGERMOTION:
      case SDL_FINGERUP: HandleTouch(window, event); break;
      case SDL_KEYDOWN:
      case SDL_KEYUP: HandleKey(event.key); break;
      case SDL_TEXTINPUT:
        if (!after_shortcut) Input::Inject({.kind = Kind::Text, .text = event.text.text});
        break;
      case SDL_TEXTEDITING: Input::Inject({.kind = Kind::Composition, .text = event.edit.text}); break;
      case SDL_WINDOWEVENT:
        if (event.window.event == SDL_WINDOWEVENT_FOCUS_GAINED) Application::SetFocused(true);
        if (event.window.event == SDL_WINDOWEVENT_FOCUS_LOST) Application::SetFocused(false);
        break;
      case SDL_APP_WILLENTERBACKGROUND: Application::SetPaused(true); break;
      case SDL_APP_DIDENTERFOREGROUND: Application::SetPaused(false); break;
      case SDL_QUIT: Application::CloseWindow(); break;
      default: break;
    }
  }
  int x = 0, y = 0;
  // SDL takes the press that follows a lost release for the one before, and reports its release only.
  const uint32_t missed = SDL_GetMouseState(&x, &y) & pressed & ~held_;
  for (const uint8_t button : kButtons) {
    const uint32_t bit = SDL_BUTTON(button);
    if (lost & bit) SetButton(button, false, PositionOf(window, x, y));
    if (missed & bit && SDL_GetMouseFocus()) SetButton(button, true, PositionOf(window, x, y));
  }
}

}  // namespace Engine
