/*
 * Holds UTF-32 text with a caret and an anchor, and edits it by replacing what lies between them.
 * Caret moves and new text go through Select, which settles both ends on valid stops;
 * ReplaceSelection sets them itself, behind the inserted text.
 */
#include "platform/ui/controls/edit_buffer.h"

#include <unicode/uchar.h>

#include "platform/render/fonts/text_breaks.h"

namespace Engine {
namespace {

bool IsInWord(char32_t code) {
  return code == '_' || (U_GET_GC_MASK(static_cast<UChar32>(code)) & (U_GC_L_MASK | U_GC_N_MASK | U_GC_M_MASK)) != 0;
}

}  // namespace

void EditBuffer::SetText(std::u32string text) {
  text_ = std::move(text);
  Select(anchor_, caret_);
}

std::u32string_view EditBuffer::Selection() const {
  return std::u32string_view(text_).substr(SelectionStart(), SelectionEnd() - SelectionStart());
}

void EditBuffer::MoveCaret(int32_t position, bool extend_selection) {
  Select(extend_selection ? anchor_ : position, position);
}

void EditBuffer::Select(int32_t anchor, int32_t caret) {
  const std::vector<bool> stops = CaretStops(text_);
  const auto settle = [&](int32_t position) {
    // Clamps, then moves forward to a stop: position 1 between "e" and a combining accent becomes
    // 2.
    position = std::clamp(position, 0, Length());
    while (position < Length() && !stops[position]) ++position;
    return position;
  };
  anchor_ = settle(anchor);
  caret_ = settle(caret);
}

void EditBuffer::SelectWordAt(int32_t position) {
  int32_t start = std::clamp(position, 0, Length());
  int32_t end = start;
  while (start > 0 && IsInWord(text_[start - 1])) --start;
  while (end < Length() && IsInWord(text_[end])) ++end;
  Select(start, end);
}

int32_t EditBuffer::Step(int32_t direction, bool by_word) const {
  const int32_t limit = direction < 0 ? 0 : Length();
  int32_t position = caret_;
  if (by_word) {
    // Passes the gap first, then the word: in "ab, cd" a step right from 2 ends at 6. Going left,
    // the character before the position is tested, hence the -1 from std::min.
    for (bool in_word : {false, true}) {
      while (position != limit && IsInWord(text_[position + std::min(direction, 0)]) == in_word) position += direction;
    }
    return position;
  }
  const std::vector<bool> stops = CaretStops(text_);
  while (position != limit && (position == caret_ || !stops[position])) position += direction;
  return position;
}

void EditBuffer::ReplaceSelection(std::u32string_view replacement) {
  const int32_t start = SelectionStart();
  text_.replace(start, SelectionEnd() - start, replacement);
  caret_ = anchor_ = start + static_cast<int32_t>(replacement.size());
}

}  // namespace Engine
