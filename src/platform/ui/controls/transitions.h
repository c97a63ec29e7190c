// How a control shows its state: by a tint, another sprite or an animation.
#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "platform/base/color.h"
#include "platform/base/enum_names.h"

namespace Engine {

class Sprite;

enum class Transition : int32_t { None, ColorTint, SpriteSwap, Animation };
LUMO_ENUM_NAMES(Transition, None, ColorTint, SpriteSwap, Animation)

enum class SelectionState : int32_t { Normal, Highlighted, Pressed, Selected, Disabled };
LUMO_ENUM_NAMES(SelectionState, Normal, Highlighted, Pressed, Selected, Disabled)

struct ColorBlock {
  // With the multiplier applied; black for a value that is no state.
  Color For(SelectionState state) const;
  bool operator==(const ColorBlock&) const = default;

  Color NormalColor = Color::White();
  Color HighlightedColor = Color32{245, 245, 245, 255}.ToColor();
  Color PressedColor = Color32{200, 200, 200, 255}.ToColor();
  Color SelectedColor = Color32{245, 245, 245, 255}.ToColor();
  Color DisabledColor = Color32{200, 200, 200, 128}.ToColor();
  float ColorMultiplier = 1;
  float FadeDuration = 0.1f;
};

struct SpriteSet {
  // Null for the normal state.
  std::shared_ptr<Sprite> For(SelectionState state) const;
  bool operator==(const SpriteSet&) const = default;

  std::shared_ptr<Sprite> HighlightedSprite;
  std::shared_ptr<Sprite> PressedSprite;
  std::shared_ptr<Sprite> SelectedSprite;
  std::shared_ptr<Sprite> DisabledSprite;
};

struct StateNames {
  std::string For(SelectionState state) const;
  bool operator==(const StateNames&) const = default;

  std::string Normal = "Normal";
  std::string Highlighted = "Highlighted";
  std::string Pressed = "Pressed";
  std::string Selected = "Selected";
  std::string Disabled = "Disabled";
};

// What the animation transition needs of an animator, which lives in a layer above this one.
struct StatePlayer {
  virtual ~StatePlayer() = default;
  // Does nothing when there is no such state.
  virtual void PlayControlState(std::string_view name) = 0;
};

}  // namespace Engine
