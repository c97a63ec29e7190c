// The emoji properties of Unicode 14.0, and the roles that some code points have inside sequences, as bit flags.
#pragma once

#include <cstdint>

namespace LumoKit::UI::Emoji {

struct EmojiProperty {
  enum Flag : int32_t {
    Emoji = 1,
    Presentation = 2,
    Modifier = 4,  // A skin tone.
    Modifier_Base = 8,
    Component = 16,
    Extended_Pictographic = 32,
    ZWJ = 256,  // The zero width joiner.
    Key_Cap = 512,
    Variation = 1024,  // The text or the emoji variation selector.
    RegionalIndicator = 2048,
    TagSpace = 4096,
  };

  // 0 for any value that is in no table. Allocates nothing.
  static int32_t Get(int32_t word);
  // Whether the two share a flag.
  static constexpr bool Has(int32_t props, int32_t prop) { return (props & prop) > 0; }
};

}  // namespace LumoKit::UI::Emoji
