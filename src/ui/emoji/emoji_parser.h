// Finds the emoji sequence that starts at a position of a UTF-16 text: a flag, a tag sequence, or emoji joined by zero
// width joiners. Any text is safe, and parsing allocates nothing.
#pragma once

#include <array>
#include <cstdint>
#include <string>
#include <string_view>

namespace LumoKit::UI::Emoji {

class EmojiParser {
 public:
  // In code points; a longer sequence is cut here.
  static constexpr int32_t kLongestSequence = 15;

  // When one starts at `position`, moves that past it. Otherwise the position and the last result stay.
  bool ParseEmoji(std::u16string_view text, size_t& position);

  // These describe the last sequence found. Its first code point is an OutOfRangeError before there is one.
  int32_t Code() const;
  int32_t Length() const { return length_; }
  bool Empty() const { return length_ == 0; }
  bool Single() const { return length_ == 1; }
  bool Multi() const { return length_ > 1; }
  // Its sprite's name, such as "1f468-1f469": without joiners, keycap marks, selectors and skin tones.
  std::string ToString() const;
  std::string CodeStr() const { return ToString(); }

 private:
  std::array<int32_t, kLongestSequence> _result{};
  int32_t length_ = 0;
};

}  // namespace LumoKit::UI::Emoji
