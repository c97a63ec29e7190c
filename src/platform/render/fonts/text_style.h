// The words in which every text component describes how its text is set.
#pragma once

#include <cstdint>

#include "platform/base/enum_names.h"

namespace Engine {

// Flags.
enum class FontStyle : int32_t {
  Normal,
  Bold,
  Italic,
  BoldAndItalic,
  Underline = 4,
  LowerCase = 8,
  UpperCase = 16,
  SmallCaps = 32,
  Strikethrough = 64,
  Superscript = 128,
  Subscript = 256
};
LUMO_ENUM_NAMES(FontStyle, Normal, Bold, Italic, BoldAndItalic, Underline, LowerCase, UpperCase, SmallCaps,
                Strikethrough, Superscript, Subscript)

constexpr bool HasStyle(FontStyle style, FontStyle flag) {
  return (static_cast<int32_t>(style) & static_cast<int32_t>(flag)) != 0;
}

enum class TextAnchor : int32_t {
  UpperLeft,
  UpperCenter,
  UpperRight,
  MiddleLeft,
  MiddleCenter,
  MiddleRight,
  LowerLeft,
  LowerCenter,
  LowerRight
};
LUMO_ENUM_NAMES(TextAnchor, UpperLeft, UpperCenter, UpperRight, MiddleLeft, MiddleCenter, MiddleRight, LowerLeft,
                LowerCenter, LowerRight)

// The share of the free room that goes before the content: from the left on axis 0, from the top on axis 1.
constexpr float AlignmentOnAxis(TextAnchor anchor, int32_t axis) {
  const auto index = static_cast<int32_t>(anchor);
  return 0.5f * static_cast<float>(axis == 0 ? index % 3 : index / 3);
}

// Which lines have their spaces widened until they fill the box: none, all but the last of a paragraph, or all.
enum class TextJustification : int32_t { None, Justified, Flush };
LUMO_ENUM_NAMES(TextJustification, None, Justified, Flush)

// What the vertical alignment places: all lines with the room above and below their letters, the first baseline, the
// stretch from the first line's capitals down to the last baseline, or the first line's capitals.
enum class TextExtent : int32_t { Lines, Baseline, Letters, Capitals };
LUMO_ENUM_NAMES(TextExtent, Lines, Baseline, Letters, Capitals)

// What becomes of lines that do not fit. The first line is always kept.
enum class TextOverflow : int32_t { Overflow, Truncate, Ellipsis };
LUMO_ENUM_NAMES(TextOverflow, Overflow, Truncate, Ellipsis)

// The direction of a paragraph. Words of the other direction are set properly inside it either way.
enum class TextDirection : int32_t { LeftToRight, RightToLeft, FromFirstLetter };
LUMO_ENUM_NAMES(TextDirection, LeftToRight, RightToLeft, FromFirstLetter)

}  // namespace Engine
