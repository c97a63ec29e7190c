/*
 * Walks the text once, taking a whole emoji sequence where the parser finds one and a single
 * UTF-16 unit elsewhere.
 */
#include "ui/emoji/wrap_buffer.h"

namespace LumoKit::UI::Emoji {

void WrapBuffer::Parsing(std::u16string_view text, EmojiParser& parser) {
  tokens_.clear();
  placeholder_.clear();
  for (size_t position = 0; position < text.size();) {
    // On success the parser has already moved the position, so only the other branch advances it.
    if (parser.ParseEmoji(text, position)) {
      tokens_.push_back({parser.Code(), true, parser.Multi() ? parser.ToString() : ""});
      placeholder_ += PLACEHOLDER_CHAR;
    } else {
      tokens_.push_back({text[position]});
      placeholder_ += text[position++];
    }
  }
}

}  // namespace LumoKit::UI::Emoji
