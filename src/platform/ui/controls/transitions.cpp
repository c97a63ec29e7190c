/*
 * Looks up what to show for a state by using its number as an index, so each list below must keep
 * the order of SelectionState.
 */
#include "platform/ui/controls/transitions.h"

#include <array>

namespace Engine {
namespace {

template <class T>
T Pick(SelectionState state, const std::array<T, 5>& values, T otherwise = {}) {
  // A negative state becomes a huge index and so gets the fallback too.
  const auto index = static_cast<size_t>(state);
  return index < values.size() ? values[index] : otherwise;
}

}  // namespace

Color ColorBlock::For(SelectionState state) const {
  // Color::Black() also tells the compiler T, which a braced list alone cannot.
  return Pick(state, {NormalColor, HighlightedColor, PressedColor, SelectedColor, DisabledColor}, Color::Black()) *
         ColorMultiplier;
}

std::shared_ptr<Sprite> SpriteSet::For(SelectionState state) const {
  return Pick<std::shared_ptr<Sprite>>(state,
                                       {nullptr, HighlightedSprite, PressedSprite, SelectedSprite, DisabledSprite});
}

std::string StateNames::For(SelectionState state) const {
  return Pick<std::string>(state, {Normal, Highlighted, Pressed, Selected, Disabled});
}

}  // namespace Engine
