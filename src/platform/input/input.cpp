/*
 * Keeps the state of mouse, touches, keys and text for one frame at a time. Inject only queues an
 * event; in the Input phase BeginFrame clears what belonged to the last frame, applies the queue
 * in order and moves the accepted events to the list that Events() shows. The queries read the
 * result, so their answers stay the same until the next Input phase. Text entry and the clipboard
 * go to SDL when there is a window.
 */
#include "platform/input/input.h"

#include <algorithm>
#include <bitset>
#include <optional>
#include <vector>

#include <SDL.h>

#include "platform/base/checked.h"
#include "platform/render/window.h"
#include "platform/scene/world.h"

namespace Engine {
namespace {

constexpr size_t kButtonCount = 3;
// Sizes the key bitsets, so a key code above RightCommand would need this changed.
constexpr size_t kKeyCount = static_cast<size_t>(KeyCode::RightCommand) + 1;

template <size_t kCount>
struct Switches {
  std::bitset<kCount> held, pressed, released;

  void BeginFrame() {
    pressed.reset();
    released.reset();
  }

  // Only a change counts, so a repeated KeyDown does not set pressed again. Down and up within one
  // frame leave pressed and released both set and held clear.
  void Set(size_t index, bool down) {
    if (held[index] != down) (down ? pressed : released).set(index);
    held[index] = down;
  }
};

class InputState {
 public:
  InputState() {
    World::OnPhase(Phase::Input, [this] { BeginFrame(); });
  }

  std::vector<InputEvent> queued;
  std::vector<InputEvent> events;
  Switches<kButtonCount> buttons;
  Switches<kKeyCount> keys;
  Vector2 pointer;
  Vector2 scroll;
  std::vector<Touch> touches;
  bool multi_touch = true;
  std::string typed;
  std::string composition;
  std::string clipboard;

 private:
  void BeginFrame();
  // False for an event that is to be dropped.
  bool Apply(const InputEvent& event);
  bool ApplyTouch(const InputEvent& event);
  bool AnyHeld(std::initializer_list<KeyCode> codes) const {
    return std::ranges::any_of(codes, [this](KeyCode code) { return keys.held[static_cast<size_t>(code)]; });
  }

  // The finger that stands in for the mouse.
  std::optional<int32_t> first_finger_;
};

void InputState::BeginFrame() {
  buttons.BeginFrame();
  keys.BeginFrame();
  scroll = {};
  typed.clear();
  // An ended touch stays for the rest of its frame, so that queries can see it, and goes here.
  std::erase_if(touches, [](const Touch& touch) { return touch.Phase == TouchPhase::Ended; });
  for (Touch& touch : touches) touch = {touch.FingerId, touch.Position, {}, TouchPhase::Stationary};

  events.clear();
  for (InputEvent& event : queued) {
    if (!Apply(event)) continue;
    using enum KeyCode;
    // Read after Apply and for each event in turn: the press of a shift key already has shift set,
    // and a later event in the same frame sees its release.
    event.shift = AnyHeld({LeftShift, RightShift});
    event.control = AnyHeld({LeftControl, RightControl, LeftCommand, RightCommand});
    event.alt = AnyHeld({LeftAlt, RightAlt});
    events.push_back(std::move(event));
  }
  queued.clear();
}

bool InputState::Apply(const InputEvent& event) {
  using enum InputEvent::Kind;
  switch (event.kind) {
    case MouseDown:
    case MouseUp: buttons.Set(event.button, event.kind == MouseDown); [[fallthrough]];
    case MouseMove: pointer = event.position; break;
    case MouseWheel: scroll += event.scroll; break;
    case TouchDown:
    case TouchMove:
    case TouchUp: return ApplyTouch(event);
    case KeyDown:
    case KeyUp: keys.Set(static_cast<size_t>(event.key), event.kind == KeyDown); break;
    case Text:
      typed += event.text;
      // Committed text replaces what was being composed. Otherwise the composition outlives the
      // frame, unlike typed.
      composition.clear();
      break;
    case Composition: composition = event.text; break;
  }
  return true;
}

// Keeps touches consistent: a finger may begin only when it is not down, and move or end only when
// it is. A finger refused while multi-touch is off therefore has its moves and its lift dropped
// too.
bool InputState::ApplyTouch(const InputEvent& event) {
  // A finger that lifts and lands again in one frame has two entries with the same id; the ended
  // one must not be found.
  const auto is_down = [](const Touch& touch) { return touch.Phase != TouchPhase::Ended; };
  const auto touch =
      std::ranges::find_if(touches, [&](const Touch& t) { return t.FingerId == event.finger && is_down(t); });
  const bool begins = event.kind == InputEvent::Kind::TouchDown, ends = event.kind == InputEvent::Kind::TouchUp;
  if (begins != (touch == touches.end())) return false;
  if (begins) {
    const bool first = std::ranges::none_of(touches, is_down);
    if (!first && !multi_touch) return false;
    if (first) first_finger_ = event.finger;
    touches.push_back({event.finger, event.position});
  } else {
    touch->DeltaPosition += event.position - touch->Position;
    touch->Position = event.position;
    // Began outlasts moves within its frame. A finger that lands at x = 10 and moves to 14 and 20
    // is still Began, with a delta of 10.
    if (ends || touch->Phase == TouchPhase::Stationary) touch->Phase = ends ? TouchPhase::Ended : TouchPhase::Moved;
  }
  // When this finger lifts while others stay down, none of them takes over the mouse; the next one
  // to do so must land on an empty screen.
  if (first_finger_ == event.finger) {
    pointer = event.position;
    buttons.Set(0, !ends);
    if (ends) first_finger_.reset();
  }
  return true;
}

InputState& State() { return World::Get<InputState>(); }

size_t KeyIndex(KeyCode key) { return CheckIndex(static_cast<int32_t>(key), kKeyCount); }

}  // namespace

// Button and key are checked here for every kind of event, since Switches::Set and AnyHeld read
// held without a check.
void Input::Inject(InputEvent event) {
  CheckIndex(event.button, kButtonCount);
  KeyIndex(event.key);
  State().queued.push_back(std::move(event));
}

// The span is valid until the next BeginFrame refills the list.
std::span<const InputEvent> Input::Events() { return State().events; }

Vector3 Input::MousePosition() { return ToVector3(State().pointer); }
Vector2 Input::MouseScrollDelta() { return State().scroll; }
bool Input::GetMouseButton(int32_t button) { return State().buttons.held[CheckIndex(button, kButtonCount)]; }
bool Input::GetMouseButtonDown(int32_t button) { return State().buttons.pressed[CheckIndex(button, kButtonCount)]; }
bool Input::GetMouseButtonUp(int32_t button) { return State().buttons.released[CheckIndex(button, kButtonCount)]; }

int32_t Input::TouchCount() { return static_cast<int32_t>(State().touches.size()); }
Touch Input::GetTouch(int32_t index) { return At(State().touches, index); }
bool Input::MultiTouchEnabled() { return State().multi_touch; }
void Input::SetMultiTouchEnabled(bool enabled) { State().multi_touch = enabled; }

bool Input::GetKey(KeyCode key) { return State().keys.held[KeyIndex(key)]; }
bool Input::GetKeyDown(KeyCode key) { return State().keys.pressed[KeyIndex(key)]; }
bool Input::GetKeyUp(KeyCode key) { return State().keys.released[KeyIndex(key)]; }
bool Input::AnyKey() { return State().keys.held.any() || State().buttons.held.any(); }
bool Input::AnyKeyDown() { return State().keys.pressed.any() || State().buttons.pressed.any(); }

void Input::StartTextEntry(Rect caret) {
  const Window* window = Window::Current();
  if (!window) return;
  // SDL wants the top left corner with y running down, while the caret's y runs up; hence YMax
  // here and YMin for the opposite corner.
  const Vector2Int top_left = Vector2Int::RoundToInt(window->ScreenToPoint({caret.XMin(), caret.YMax()}));
  const Vector2Int size = Vector2Int::RoundToInt(window->ScreenToPoint({caret.XMax(), caret.YMin()})) - top_left;
  SDL_Rect area{top_left.x, top_left.y, size.x, size.y};
  SDL_SetTextInputRect(&area);
  if (!SDL_IsTextInputActive()) SDL_StartTextInput();
}

void Input::StopTextEntry() {
  // Cleared by hand so that no half-composed text stays visible, with or without a window.
  State().composition.clear();
  if (Window::Current()) SDL_StopTextInput();
}

std::string Input::InputString() { return State().typed; }
std::string Input::CompositionString() { return State().composition; }

std::string Clipboard::Text() {
  if (!Window::Current()) return State().clipboard;
  // SDL hands over a copy that the caller must release with SDL_free. Null becomes an empty
  // string, as a std::string must not be built from null.
  const std::unique_ptr<char, decltype(&SDL_free)> text(SDL_GetClipboardText(), SDL_free);
  return text ? text.get() : "";
}

void Clipboard::SetText(const std::string& text) {
  State().clipboard = text;
  if (Window::Current()) SDL_SetClipboardText(text.c_str());
}

}  // namespace Engine
