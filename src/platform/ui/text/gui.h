// Labels for diagnostics that need no object: each lasts for the frame in which it is asked for, from Update or
// LateUpdate. They stack down from the screen's top left corner, over everything else.
#pragma once

#include <string_view>

#include "platform/base/color.h"
#include "platform/render/fonts/text_style.h"

namespace Engine {

struct GuiStyle {
  // Light text on a dark, translucent panel.
  static GuiStyle Box() { return {.Background = {0, 0, 0, 0.6f}}; }

  float FontSize = 14;
  Engine::FontStyle FontStyle = Engine::FontStyle::Normal;
  TextAnchor Alignment = TextAnchor::UpperLeft;
  Color TextColor = Color::White();
  Color Background = Color::Clear();
};

class Gui {
 public:
  static void Label(std::string_view text, const GuiStyle& style = {});
};

}  // namespace Engine
