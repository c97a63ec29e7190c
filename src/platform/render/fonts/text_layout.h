// Sets a text in a box. Shaping, the costly step, happens once on construction; the result can then be measured and
// arranged at any size. There is one placed character for each character of the text, in logical order.
#pragma once

#include <limits>
#include <memory>
#include <vector>

#include "platform/base/rect.h"
#include "platform/render/fonts/font.h"
#include "platform/render/fonts/font_face.h"
#include "platform/render/fonts/styled_text.h"
#include "platform/render/fonts/text_style.h"

namespace Engine {

struct TextFormat {
  float size = 14;
  float line_spacing = 1;  // A factor on the font's line height.
  TextAnchor alignment = TextAnchor::UpperLeft;
  TextJustification justification = TextJustification::None;
  TextExtent aligned_extent = TextExtent::Lines;
  bool wrap = true;
  TextOverflow overflow = TextOverflow::Overflow;
  // Takes, in place of `size`, the largest size in this range at which the text fits without splitting a word.
  bool auto_size = false;
  float min_size = 10;
  float max_size = 40;

  bool operator==(const TextFormat&) const = default;
};

struct PlacedCharacter {
  Font::Match source;
  ShapedCharacter shape;
  bool slant = false;
  uint8_t level = 0;  // Odd: right to left.
  bool is_ellipsis = false;

  bool shown = false;  // False when cut off by the overflow rule; what follows is then not set.
  Vector2 pen;         // The left end of its stretch of the baseline.
  float size = 0;
  float advance = 0;
  int32_t line = 0;
};

struct TextLine {
  int32_t first = 0;
  int32_t end = 0;  // One past its last character, which may be the line feed.
  float left = 0;
  float width = 0;  // Without the spaces at its end.
  float baseline = 0;
  float ascent = 0;
  float descent = 0;
};

class TextLayout {
 public:
  static constexpr float kUnbounded = std::numeric_limits<float>::infinity();

  // A null font is the default one.
  TextLayout(StyledText text, std::shared_ptr<Font> font, FontStyle style, TextDirection direction);

  // The room the whole text takes at `format.size` when wrapped, if the format wraps, at `width`.
  Vector2 Measure(const TextFormat& format, float width = kUnbounded) const;
  void Arrange(const TextFormat& format, Rect box);

  const StyledText& Text() const { return text_; }
  // These describe the last Arrange, in the box's coordinates (y up). There is always at least one line.
  const std::vector<PlacedCharacter>& Characters() const { return characters_; }
  const std::vector<TextLine>& Lines() const { return lines_; }
  float UsedSize() const { return used_size_; }

  // The caret at `index` stands before that character, on the baseline of its line.
  int32_t LineOfCaret(int32_t index) const;
  Vector2 CaretPosition(int32_t index) const;
  int32_t CaretNearest(Vector2 point) const;
  // The full line height over a character's advance; empty when it is not shown.
  Rect BoundsOf(int32_t index) const;

 private:
  struct Block {
    std::vector<TextLine> lines;  // Baselines are measured down from the top of the block.
    Vector2 size;
    bool splits_word = false;
  };

  void ShapeParagraph(size_t first, size_t end, FontStyle style, TextDirection direction);
  float AdvanceAt(size_t index, float size) const;
  size_t EndOfLine(size_t first, float size, float width, bool& splits_word) const;
  TextLine MeasureLine(size_t first, size_t end, float size) const;
  Block BreakLines(const TextFormat& format, float size, float width) const;
  float FittingSize(const TextFormat& format, Vector2 room) const;
  void Elide(TextLine& line, float width);
  float TopOfBlock(const TextFormat& format, Rect box) const;
  // Widens the line to `width`, and gives what each of its spaces gains.
  float Justify(TextLine& line, float width) const;
  void PlaceLine(int32_t number, float space_gain);

  StyledText text_;
  std::shared_ptr<Font> font_;
  std::vector<PlacedCharacter> shaped_;
  std::vector<uint8_t> paragraph_levels_;
  mutable std::vector<bool> line_breaks_;  // Found when a line first proves too long.

  std::vector<PlacedCharacter> characters_;
  std::vector<TextLine> lines_;
  float used_size_ = 0;
};

}  // namespace Engine
