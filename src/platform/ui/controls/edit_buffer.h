// The text of an input field with its caret and selection. Positions count characters and never split a letter from
// its marks.
#pragma once

#include <algorithm>
#include <cstdint>
#include <string>
#include <string_view>

namespace Engine {

class EditBuffer {
 public:
  const std::u32string& Text() const { return text_; }
  // Keeps the caret and the anchor where they are, as far as the new text reaches.
  void SetText(std::u32string text);
  int32_t Length() const { return static_cast<int32_t>(text_.size()); }

  // The selection lies between the two.
  int32_t Caret() const { return caret_; }
  int32_t Anchor() const { return anchor_; }
  int32_t SelectionStart() const { return std::min(caret_, anchor_); }
  int32_t SelectionEnd() const { return std::max(caret_, anchor_); }
  bool HasSelection() const { return caret_ != anchor_; }
  std::u32string_view Selection() const;

  void MoveCaret(int32_t position, bool extend_selection);
  void Select(int32_t anchor, int32_t caret);
  void SelectWordAt(int32_t position);
  // The position one letter or one word after (`direction` 1) or before (-1) the caret.
  int32_t Step(int32_t direction, bool by_word) const;

  void ReplaceSelection(std::u32string_view replacement);

 private:
  std::u32string text_;
  int32_t caret_ = 0;
  int32_t anchor_ = 0;
};

}  // namespace Engine
