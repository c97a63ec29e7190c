/*
 * Asks ICU for text directions, line breaks and caret stops, and translates between its UTF-16
 * offsets and the character indices used by callers. Units holds the converted text and the offset
 * of each character, and both the level lookup and the boundary search go through it. ICU errors
 * become exceptions.
 */
#include "platform/render/fonts/text_breaks.h"

#include <algorithm>
#include <string>

#include <unicode/ubidi.h>
#include <unicode/ubrk.h>
#include <unicode/utf16.h>

#include "platform/base/errors.h"

namespace Engine {
namespace {

constexpr char32_t kFirstRightToLeft = 0x0590;

// ICU counts UTF-16 units.
struct Units {
  // A character above 0xFFFF takes two units: for "a", an emoji and "b" the starts are 0, 1, 3, 4.
  // The last entry is the end, so there is one more start than characters.
  explicit Units(std::u32string_view characters) {
    for (char32_t code : characters) {
      starts.push_back(Size());
      if (U16_LENGTH(code) == 2) text += static_cast<char16_t>(U16_LEAD(code));
      text += static_cast<char16_t>(U16_LENGTH(code) == 2 ? U16_TRAIL(code) : code);
    }
    starts.push_back(Size());
  }
  int32_t Size() const { return static_cast<int32_t>(text.size()); }

  std::u16string text;
  std::vector<int32_t> starts;
};

void Check(UErrorCode status) {
  if (U_FAILURE(status)) throw InvalidOperationError(std::string("Text analysis failed: ") + u_errorName(status));
}

template <UBreakIteratorType kKind>
std::vector<bool> Boundaries(std::u32string_view text) {
  UErrorCode status = U_ZERO_ERROR;
  static const icu::LocalUBreakIteratorPointer rules(ubrk_open(kKind, "", nullptr, 0, &status));
  const Units units(text);
  // The iterator refers to this text without copying it, so units has to live until the loop ends.
  ubrk_setText(rules.getAlias(), units.text.data(), units.Size(), &status);
  Check(status);
  std::vector<bool> marks(units.starts.size());
  size_t character = 0;
  // Boundaries come in rising order, so the character index never has to go back.
  for (int32_t unit = ubrk_first(rules.getAlias()); unit != UBRK_DONE; unit = ubrk_next(rules.getAlias())) {
    while (units.starts[character] < unit) ++character;
    marks[character] = true;
  }
  return marks;
}

}  // namespace

uint8_t ResolveLevels(std::u32string_view paragraph, TextDirection direction, std::span<uint8_t> levels) {
  const bool plain = std::ranges::all_of(paragraph, [](char32_t code) { return code < kFirstRightToLeft; });
  // Skips ICU where all levels would be 0. A paragraph set right to left still needs it, even for
  // plain Latin text.
  if (plain && direction != TextDirection::RightToLeft) {
    std::ranges::fill(levels, 0);
    return 0;
  }
  const Units units(paragraph);
  const icu::LocalUBiDiPointer bidi(ubidi_open());
  const UBiDiLevel base = direction == TextDirection::FromFirstLetter ? UBIDI_DEFAULT_LTR
                          : direction == TextDirection::RightToLeft   ? UBIDI_RTL
                                                                      : UBIDI_LTR;
  UErrorCode status = U_ZERO_ERROR;
  ubidi_setPara(bidi.getAlias(), units.text.data(), units.Size(), base, nullptr, &status);
  Check(status);
  // Levels needs one entry for each character of the paragraph.
  for (size_t i = 0; i < levels.size(); ++i) levels[i] = ubidi_getLevelAt(bidi.getAlias(), units.starts[i]);
  return ubidi_getParaLevel(bidi.getAlias());
}

// Levels 0, 1, 1, 0 give the order 0, 2, 1, 3.
std::vector<int32_t> VisualOrder(std::span<const uint8_t> levels) {
  std::vector<int32_t> order(levels.size());
  ubidi_reorderVisual(levels.data(), static_cast<int32_t>(levels.size()), order.data());
  return order;
}

// For "ab cd" the marks are at 0, 3 and 5: a break comes after the space.
std::vector<bool> LineBreaks(std::u32string_view text) { return Boundaries<UBRK_LINE>(text); }

// A letter and its combining accent form one unit, with no stop between them.
std::vector<bool> CaretStops(std::u32string_view text) { return Boundaries<UBRK_CHARACTER>(text); }

}  // namespace Engine
