// A text cut into emoji sequences and plain UTF-16 units, with one placeholder character for each sequence.
#pragma once

#include <span>
#include <string>
#include <vector>

#include "ui/emoji/emoji_parser.h"

namespace LumoKit::UI::Emoji {

struct Token {
  int32_t unicode = 0;  // The unit, or the sequence's first code point.
  bool emoji = false;
  std::string emojiName;  // Only of a sequence of several code points.

  bool operator==(const Token&) const = default;
};

class WrapBuffer {
 public:
  // The ideographic space: one em wide, and blank.
  static constexpr char16_t PLACEHOLDER_CHAR = 0x3000;

  // Reuses the memory of the texts before.
  void Parsing(std::u16string_view text, EmojiParser& parser);

  // One token for each unit of the placeholder text.
  std::span<const Token> Tokens() const { return tokens_; }
  const std::u16string& Placeholder() const { return placeholder_; }

 private:
  std::vector<Token> tokens_;
  std::u16string placeholder_;
};

}  // namespace LumoKit::UI::Emoji
