/*
 * Lays out a styled text in two stages. The constructor shapes each paragraph once, in ems, so the
 * result depends on neither size nor box. Measure and Arrange then break those shapes into lines
 * at a given size; Arrange also works on a fresh copy of the shaped characters, cuts and aligns
 * the lines, and sets each pen. The caret and bounds queries read the lines and characters that
 * the last Arrange left, so they are meant to follow it.
 */
#include "platform/render/fonts/text_layout.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include <unicode/uchar.h>

#include "platform/render/fonts/text_breaks.h"

namespace Engine {
namespace {

constexpr float kTabEms = 1.5f;
constexpr float kCapitalEms = 0.71f;
constexpr float kSmallCapsScale = 0.8f;
constexpr float kScriptScale = 0.5f;
// In ems of the smaller size.
constexpr float kSuperscriptRise = 0.8f;
// Negative, so the glyphs drop below the baseline.
constexpr float kSubscriptRise = -0.25f;
constexpr float kAutoSizeStep = 0.5f;
// A box made exactly as wide as its text must not wrap because of rounding.
constexpr float kSlack = 0.01f;

bool IsControl(char32_t code) { return code < 0x20 || code == 0x7F; }

// These may hang over the end of a line.
bool IsBlank(char32_t code) { return code == ' ' || IsControl(code); }

// Scales both parts, so the final size scales too: 20 * 0.8 + 2 = 18 becomes 20 * 0.4 + 1 = 9 at
// factor 0.5.
CharacterStyle Scaled(CharacterStyle style, float factor) {
  style.size_factor *= factor;
  style.size_offset *= factor;
  return style;
}

// The flags that change characters, sizes or lines, as if they were tags round the whole text.
StyledText WithStyle(StyledText text, FontStyle style) {
  using enum FontStyle;
  for (CharacterStyle& own : text.styles) {
    own.underline |= HasStyle(style, Underline);
    own.strikethrough |= HasStyle(style, Strikethrough);
    if (HasStyle(style, Superscript) || HasStyle(style, Subscript)) own = Scaled(own, kScriptScale);
  }
  // Counted before the table grows. The small-caps twin of style i is at i + style_count: with
  // three styles, style 1 has its twin at 4.
  const auto style_count = static_cast<int32_t>(text.styles.size());
  if (HasStyle(style, SmallCaps)) {
    for (int32_t i = 0; i < style_count; ++i) text.styles.push_back(Scaled(text.styles[i], kSmallCapsScale));
  }
  for (size_t i = 0; i < text.codes.size(); ++i) {
    char32_t& code = text.codes[i];
    if (HasStyle(style, UpperCase)) {
      // Maps one code to one code, so the parallel characters array still fits; a letter whose
      // capital form needs two codes stays as it is.
      code = u_toupper(code);
    } else if (HasStyle(style, LowerCase)) {
      code = u_tolower(code);
    } else if (HasStyle(style, SmallCaps) && u_islower(code)) {
      code = u_toupper(code);
      text.characters[i].style += style_count;
    }
  }
  return text;
}

}  // namespace

TextLayout::TextLayout(StyledText text, std::shared_ptr<Font> font, FontStyle style, TextDirection direction)
    : text_(WithStyle(std::move(text), style)),
      font_(font ? std::move(font) : Font::Default()),
      shaped_(text_.codes.size()),
      paragraph_levels_(text_.codes.size()),
      lines_(1) {
  for (size_t first = 0, end = 0; first < shaped_.size(); first = end) {
    // A paragraph includes its newline: "ab\ncd" gives 0 to 3 and 3 to 5. Without a newline, npos
    // is clamped to the last index. The loop condition rules out an empty text, so size() - 1
    // cannot wrap round.
    end = std::min(text_.codes.find('\n', first), shaped_.size() - 1) + 1;
    ShapeParagraph(first, end, style, direction);
  }
}

void TextLayout::ShapeParagraph(size_t first, size_t end, FontStyle style, TextDirection direction) {
  const auto codes = std::u32string_view(text_.codes).substr(first, end - first);
  std::vector<uint8_t> levels(codes.size());
  // ResolveLevels fills levels and returns the paragraph's own level, which is stored for each
  // character so that lines can look it up later.
  std::fill_n(&paragraph_levels_[first], codes.size(), ResolveLevels(codes, direction, levels));

  const auto is_glyph = [&](size_t i) { return !IsControl(codes[i]) && text_.characters[first + i].sprite.index < 0; };
  const std::span characters = std::span(shaped_).subspan(first, codes.size());
  for (size_t i = 0; i < codes.size(); ++i) {
    const CharacterStyle& own = text_.StyleAt(first + i);
    const bool bold = own.bold || HasStyle(style, FontStyle::Bold);
    // Controls and sprites ask for the face of a space, since their own codes are never shaped.
    characters[i].source = Font::Resolve(own.font ? own.font : font_, is_glyph(i) ? codes[i] : U' ', bold);
    characters[i].slant = own.italic || HasStyle(style, FontStyle::Italic);
    characters[i].level = levels[i];
  }

  std::vector<ShapedCharacter> shapes(codes.size());
  // Shapes the longest runs that share a face and a level. A control or sprite ends a run and gets
  // its advance here instead.
  for (size_t start = 0, next = 0; start < codes.size(); start = next) {
    next = start + 1;
    if (!is_glyph(start)) {
      const InlineSprite sprite = text_.characters[first + start].sprite;
      // In ems, like shaped advances: a sprite with aspect 1.5 is 30 wide at size 20. A newline
      // takes no room.
      shapes[start].advance = sprite.index >= 0 ? sprite.aspect : codes[start] == '\t' ? kTabEms : 0;
      continue;
    }
    FontFace* face = characters[start].source.face;
    while (next < codes.size() && is_glyph(next) && characters[next].source.face == face &&
           levels[next] == levels[start]) {
      ++next;
    }
    face->Shape(codes, start, levels[start] % 2 == 1, std::span(shapes).subspan(start, next - start));
  }
  for (size_t i = 0; i < codes.size(); ++i) {
    characters[i].shape = shapes[i];
    if (HasStyle(style, FontStyle::Superscript)) characters[i].shape.offset_y += kSuperscriptRise;
    if (HasStyle(style, FontStyle::Subscript)) characters[i].shape.offset_y += kSubscriptRise;
  }
}

float TextLayout::AdvanceAt(size_t index, float size) const {
  return shaped_[index].shape.advance * text_.StyleAt(index).SizeFor(size);
}

// Returns the index after the line's last character. That is beyond first whenever characters
// remain, so BreakLines keeps moving. splits_word is set but never cleared here, so it gathers
// over all lines of a block.
size_t TextLayout::EndOfLine(size_t first, float size, float width, bool& splits_word) const {
  float used = 0;
  for (size_t i = first; i < shaped_.size(); ++i) {
    if (text_.codes[i] == '\n') return i + 1;
    const float advance = AdvanceAt(i, size);
    used += advance;
    // The first character stays even if it is too wide. One without an advance, such as a
    // combining mark, stays with the character before it, and blanks may hang over the edge.
    if (used <= width + kSlack || i == first || advance == 0 || IsBlank(text_.codes[i])) continue;
    // Found only once a line overflows, then kept, since breaks depend on the codes and not on
    // size or width.
    if (line_breaks_.empty()) line_breaks_ = LineBreaks(text_.codes);
    // Stops before first, because a break there would give an empty line.
    for (size_t end = i; end > first; --end) {
      if (line_breaks_[end]) return end;
    }
    splits_word = true;
    // A list such as "1001,1002,1003" is one word, but reads wrongly when it is cut inside a number.
    for (size_t end = i; end > first; --end) {
      if (text_.codes[end - 1] == ',') return end;
    }
    return i;
  }
  return shaped_.size();
}

TextLine TextLayout::MeasureLine(size_t first, size_t end, float size) const {
  TextLine line{static_cast<int32_t>(first), static_cast<int32_t>(end)};
  // An empty line has no characters to take a height from, so it uses the base size.
  float largest = first == end ? size : 0;
  float used = 0;
  for (size_t i = first; i < end; ++i) {
    largest = std::max(largest, text_.StyleAt(i).SizeFor(size));
    used += AdvanceAt(i, size);
    // Blanks count only once something visible follows: "ab " with advances of 10 is 20 wide.
    if (!IsBlank(text_.codes[i])) line.width = used;
  }
  // The main font alone decides, so that a label keeps its baseline in every language.
  line.ascent = font_->Face().Ascent() * largest;
  line.descent = font_->Face().Descent() * largest;
  return line;
}

TextLayout::Block TextLayout::BreakLines(const TextFormat& format, float size, float width) const {
  Block block;
  size_t first = 0;
  for (bool more = true; more;) {
    const size_t end = EndOfLine(first, size, format.wrap ? width : kUnbounded, block.splits_word);
    TextLine line = MeasureLine(first, end, size);
    const TextLine* above = block.lines.empty() ? nullptr : &block.lines.back();
    // Baselines are depths below the block's top until Arrange turns them round. With descent 5,
    // ascent 15 and spacing 1.2, the next baseline is 24 further down.
    line.baseline = above ? above->baseline + (above->descent + line.ascent) * format.line_spacing : line.ascent;
    block.size = {std::max(block.size.x, line.width), line.baseline + line.descent};
    block.lines.push_back(line);
    // A final newline opens one more, empty line: "a\n" gives 0 to 2 and 2 to 2. The test end >
    // first stops the loop after it. An empty text still gets one line.
    more = end < shaped_.size() || (end > first && text_.codes[end - 1] == '\n');
    first = end;
  }
  return block;
}

Vector2 TextLayout::Measure(const TextFormat& format, float width) const {
  return BreakLines(format, format.size, width).size;
}

// Searches by halves between the two limits. Throughout, high is known not to fit, and low either
// fits or is the minimum, which is returned untested if nothing larger fits. From 10 and 20 it
// tries 15, and if that fails, 12.5.
float TextLayout::FittingSize(const TextFormat& format, Vector2 room) const {
  const auto fits = [&](float size) {
    const Block block = BreakLines(format, size, room.x);
    // A split word counts as not fitting, so the text shrinks before a word is cut.
    return !block.splits_word && block.size.x <= room.x + kSlack && block.size.y <= room.y + kSlack;
  };
  float high = CharacterStyle().SizeFor(format.max_size);
  float low = std::min(CharacterStyle().SizeFor(format.min_size), high);
  if (fits(high)) return high;
  // On steps, so that many labels share few sizes in the glyph atlas. Their sums are rounded, and so may end on `high`
  // without ever coming within a step of it.
  const auto middle = [&] { return low + kAutoSizeStep * std::ceil((high - low) / kAutoSizeStep / 2); };
  for (float size = middle(); size < high; size = middle()) (fits(size) ? low : high) = size;
  return low;
}

void TextLayout::Arrange(const TextFormat& format, Rect box) {
  used_size_ = format.auto_size ? FittingSize(format, {box.width, box.height}) : format.size;
  lines_ = BreakLines(format, used_size_, box.width).lines;
  // A fresh copy undoes the ellipsis and the levels changed by an earlier call.
  characters_ = shaped_;

  const size_t all = lines_.size();
  const auto depth = [&] { return lines_.back().baseline + lines_.back().descent; };
  // Drops lines from the bottom until the rest fit, but keeps one even if it is too tall.
  while (format.overflow != TextOverflow::Overflow && lines_.size() > 1 && depth() > box.height + kSlack) {
    lines_.pop_back();
  }
  // Has to come after lines are dropped, so that only kept lines are aligned, and before the loop,
  // which turns their depths into positions.
  const float top = TopOfBlock(format, box);
  for (size_t number = 0; number < lines_.size(); ++number) {
    TextLine& line = lines_[number];
    // The last kept line also counts as cut when lines below it were dropped, even if it is narrow
    // enough.
    const bool cut = line.width > box.width + kSlack || (number + 1 == lines_.size() && lines_.size() < all);
    if (cut && format.overflow == TextOverflow::Ellipsis && line.first < line.end) Elide(line, box.width);
    // Compares with the count before dropping. The last line of a paragraph is not wrapped, so
    // Justified leaves it at its natural width.
    const bool wrapped = number + 1 < all && text_.codes[line.end - 1] != '\n';
    const bool fills = format.justification == TextJustification::Flush ||
                       (format.justification == TextJustification::Justified && wrapped);
    const float space_gain = fills && !cut ? Justify(line, box.width) : 0;
    line.left = box.x + (box.width - line.width) * AlignmentOnAxis(format.alignment, 0);
    // From a depth to a height, as y grows upwards: top 100 and depth 15 give 85.
    line.baseline = top - line.baseline;
    PlaceLine(static_cast<int32_t>(number), space_gain);
  }
}

float TextLayout::TopOfBlock(const TextFormat& format, Rect box) const {
  // Both are measured down from the top of the block.
  float from = 0, to = lines_.back().baseline + lines_.back().descent;
  if (format.aligned_extent != TextExtent::Lines) {
    from = lines_.front().baseline - (format.aligned_extent == TextExtent::Baseline ? 0 : kCapitalEms * used_size_);
    to = (format.aligned_extent == TextExtent::Letters ? lines_.back() : lines_.front()).baseline;
  }
  return box.y + box.height + from - (box.height - (to - from)) * AlignmentOnAxis(format.alignment, 1);
}

// Returns the extra width for each space: from 80 to 100 with 4 spaces it is 5. The line then has
// the full width; without spaces it keeps its own.
float TextLayout::Justify(TextLine& line, float width) const {
  auto codes = std::u32string_view(text_.codes).substr(line.first, line.end - line.first);
  while (!codes.empty() && IsBlank(codes.back())) codes.remove_suffix(1);
  const auto spaces = std::ranges::count(codes, U' ');
  return spaces > 0 ? (width - std::exchange(line.width, width)) / spaces : 0;
}

// The last character that is kept becomes the ellipsis, so there is still at most one quad for each character.
void TextLayout::Elide(TextLine& line, float width) {
  PlacedCharacter dots{.source = Font::Resolve(font_, U'…', false), .is_ellipsis = true};
  dots.source.face->Shape(U"…", 0, false, {&dots.shape, 1});
  // The dots take the size of the character they replace.
  const auto dots_width = [&](int32_t index) { return dots.shape.advance * text_.StyleAt(index).SizeFor(used_size_); };

  int32_t last = line.first;
  float used = 0;
  // Keeps a character only if the dots still fit after it. With advances and dots of 10 and a
  // width of 35, two are kept and the dots replace the third. The dots appear even where nothing
  // fits.
  while (last + 1 < line.end && used + AdvanceAt(last, used_size_) + dots_width(last + 1) <= width + kSlack) {
    used += AdvanceAt(last++, used_size_);
  }
  // Some meshes have no quad for a space. The character after it is cut off, and its quad free.
  while (text_.codes[last] == ' ' && last + 1 < std::ssize(characters_)) characters_[last++].shape.advance = 0;
  // The paragraph's level puts the dots at the reading end, whatever the direction of the text
  // before them.
  dots.level = paragraph_levels_[last];
  characters_[last] = dots;
  line.end = last + 1;
  line.width = used + dots_width(last);
}

void TextLayout::PlaceLine(int32_t number, float space_gain) {
  const TextLine& line = lines_[number];
  if (line.first == line.end) return;
  const std::span characters = std::span(characters_).subspan(line.first, line.end - line.first);
  const uint8_t base = paragraph_levels_[line.first];
  // Blanks at the end of a line trail in the paragraph's direction, whatever stands before them.
  for (int32_t i = line.end - 1; i >= line.first && IsBlank(text_.codes[i]); --i) characters_[i].level = base;

  std::vector<uint8_t> levels;
  float total = 0;
  for (int32_t index = line.first; PlacedCharacter & character : characters) {
    // Set only here, so characters on dropped lines or after an ellipsis are not marked by this
    // pass.
    character.shown = true;
    character.line = number;
    character.size = text_.StyleAt(index).SizeFor(used_size_);
    character.advance = character.shape.advance * character.size + (text_.codes[index++] == ' ' ? space_gain : 0);
    total += character.advance;
    levels.push_back(character.level);
  }
  // In a right-to-left paragraph the trailing blanks hang out on the left: with left 0, width 50
  // and a total of 60, x starts at -10 and the visible text still ends at 50.
  float x = base % 2 == 1 ? line.left + line.width - total : line.left;
  for (int32_t index : VisualOrder(levels)) {
    characters[index].pen = {x, line.baseline};
    x += characters[index].advance;
  }
}

int32_t TextLayout::LineOfCaret(int32_t index) const {
  // The last line that starts at or before the index. With starts 0 and 5, caret 5 belongs to the
  // second line.
  const auto after = std::ranges::upper_bound(lines_, index, {}, &TextLine::first);
  return std::max(static_cast<int32_t>(after - lines_.begin()) - 1, 0);
}

Vector2 TextLayout::CaretPosition(int32_t index) const {
  const TextLine& line = lines_[LineOfCaret(index)];
  if (line.first == line.end) return {line.left, line.baseline};
  const bool after = index >= line.end;
  const PlacedCharacter& character = characters_[std::clamp(index, line.first, line.end - 1)];
  // The caret before a left-to-right character is on its left, and before a right-to-left one on
  // its right. Past the line's end it is on the other side of the last character.
  const bool on_right = after != (character.level % 2 == 1);
  return {character.pen.x + (on_right ? character.advance : 0), line.baseline};
}

int32_t TextLayout::CaretNearest(Vector2 point) const {
  auto line = lines_.begin();
  while (line + 1 != lines_.end() && point.y < line->baseline - line->descent) ++line;
  // The end of any line but the last is the start of the next.
  const int32_t last = line + 1 == lines_.end() ? line->end : line->end - 1;
  const auto distance = [&](int32_t index) { return std::abs(CaretPosition(index).x - point.x); };
  int32_t nearest = line->first;
  for (int32_t index = line->first + 1; index <= last; ++index) {
    // A tie goes to the later index, so the caret lands after a mark without an advance, not
    // between it and its letter.
    if (distance(index) <= distance(nearest)) nearest = index;
  }
  return nearest;
}

Rect TextLayout::BoundsOf(int32_t index) const {
  // Throws if the index is out of range. The height is the whole line's, so neighbours of
  // different sizes get boxes of equal height.
  const PlacedCharacter& character = characters_.at(index);
  if (!character.shown) return {};
  const TextLine& line = lines_[character.line];
  return {character.pen.x, line.baseline - line.descent, character.advance, line.ascent + line.descent};
}

}  // namespace Engine
