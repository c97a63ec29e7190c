/*
 * Checks the table of emoji properties and the parser that cuts UTF-16 text into emoji sequences.
 * Most parser tests write their text as hexadecimal code points, which FromHex encodes and
 * Segments then cuts into one compact string for comparison. One test runs over the emoji list
 * installed on the system, so it needs that file in place.
 */
#include "ui/emoji/emoji_parser.h"

#include <gmock/gmock.h>

#include "platform/base/errors.h"
#include "platform/base/files.h"
#include "platform/base/numbers.h"
#include "platform/base/text.h"
#include "ui/emoji/emoji_property.h"

namespace {

using namespace Engine;
using namespace LumoKit::UI::Emoji;

// Each sequence as "[name:length]", and each plain unit as a dot.
std::string Segments(std::u16string_view text) {
  // One parser serves the whole text, so anything left over from one sequence would show in the
  // next.
  EmojiParser parser;
  std::string segments;
  for (size_t position = 0; position < text.size();) {
    const bool found = parser.ParseEmoji(text, position);
    segments += found ? Format("[{0}:{1}]", parser, parser.Length()) : ".";
    // ParseEmoji moves the position itself when it finds a sequence. Otherwise the loop has to
    // step on by one unit, or it would never end. An unmatched code point above FFFF therefore
    // gives two dots.
    position += !found;
  }
  return segments;
}

// Codes above FFFF come out as two units. Text that isn't valid hexadecimal throws at value(), and
// extra spaces are ignored, which the padded columns of the emoji list need.
std::u16string FromHex(std::string_view codes) {
  std::u32string text;
  for (const std::string& code : Text::Split(codes, " ", Text::Empties::Drop)) text += TryParseHex(code).value();
  return Text::ToUtf16(Text::Encode(text));
}

TEST(EmojiProperty, HasTheSetsOfUnicode14) {
  using enum EmojiProperty::Flag;
  for (const auto& [flag, size] : {std::pair{Emoji, 1404},
                                   {Presentation, 1185},
                                   {Modifier_Base, 132},
                                   {Component, 146},
                                   {Extended_Pictographic, 3537},
                                   {Modifier, 5},
                                   {RegionalIndicator, 26},
                                   {TagSpace, 96}}) {
    int32_t count = 0;
    for (int32_t code = 0; code <= 0xE0100; ++code) count += EmojiProperty::Has(EmojiProperty::Get(code), flag);
    EXPECT_EQ(count, size) << flag;
  }
  // Each number is the sum of the flags' bits, such as 43 = 32 + 8 + 2 + 1. Half a surrogate pair,
  // a negative code and one far beyond the table must all give 0.
  for (const auto& [code, flags] : {std::pair{0x23, 17},
                                    {0x200D, 272},
                                    {0x20E3, 528},
                                    {0xFE0E, 1024},
                                    {0x1F1E6, 2067},
                                    {0x1FAF0, 43},
                                    {0x1FAF7, 32},
                                    {0xD83D, 0},
                                    {-1, 0},
                                    {INT32_MAX, 0}}) {
    EXPECT_EQ(EmojiProperty::Get(code), flags) << std::hex << code;
  }
}

TEST(EmojiParser, CutsAndNamesSequences) {
  // Lengths count code points, while names leave out joiners, variation selectors and skin tones:
  // three people and two joiners give three names and length 5. A skin tone alone is a sequence
  // with an empty name. A digit needs its 20E3 to count, with or without FE0F. A joiner that leads
  // to no emoji spoils the whole sequence, hence the four dots for 1F468 200D 78.
  const std::pair<const char*, const char*> cases[] = {
      {"61 1F600 1F600", ".[1f600:1][1f600:1]"},
      {"1F468 200D 1F469 200D 1F467", "[1f468-1f469-1f467:5]"},
      {"1F44D 1F3FD FE0F", "[1f44d:2]."},
      {"1F600 FE0F 1F3FD", "[1f600:2][:1]"},
      {"31 FE0F 20E3 31 20E3 78 23 31", "[31:3][31:2]..."},
      {"1F1FA 1F1F8 1F1EC 61", "[1f1fa-1f1f8:2][1f1ec:1]."},
      {"1F3F4 E0067 E0062 E007F E0067", "[1f3f4-e0067-e0062-e007f:4].."},
      {"1F468 E0067 78", "[1f468-e0067:2]."},
      {"1F468 200D 78", "...."},
      {"200D FE0F 20E3 A9", "...[a9:1]"},
  };
  for (const auto& [codes, segments] : cases) EXPECT_EQ(Segments(FromHex(codes)), segments) << codes;
}

TEST(EmojiParser, TakesEverySequenceOfUnicodesOwnListAsOneEmoji) {
  int32_t count = 0;
  for (const std::string& line : Text::Lines(Files::Read("/usr/share/unicode/emoji/emoji-test.txt"))) {
    if (line.empty() || line.starts_with('#')) continue;
    // Takes the version that follows " E" in the remark: "1F600 ; fully-qualified # 😀 E1.0
    // grinning face" gives "1.0".
    const std::string_view version =
        Text::SplitOnce(Text::SplitOnce(Text::SplitOnce(line, "#").second, " E").second, " ").first;
    // The property table is that of Unicode 14, so later emoji are unknown to it.
    if (Parse<float>(version) > 14) continue;
    const std::u16string sequence = FromHex(Text::SplitOnce(line, ";").first);
    size_t position = 0;
    // The added x shows that the parser stops at the end of the sequence and not merely at the end
    // of the text.
    EXPECT_TRUE(EmojiParser().ParseEmoji(sequence + u"x", position) && position == sequence.size()) << line;
    ++count;
  }
  // An empty or shortened list would otherwise pass without testing anything.
  EXPECT_EQ(count, 4702);
}

TEST(EmojiParser, IsNotUpsetByBrokenOrEndlessText) {
  // A low half, a high half before another high half, and a high half at the very end are each a
  // plain unit; the whole pair between them is still found.
  EXPECT_EQ(Segments(std::u16string{0xDE00, 0xD83D, 0xD83D, 0xDE00, 0xD83D}), "..[1f600:1].");
  std::string chain = "A9", name = "a9";
  for (int i = 1; i < 8; ++i) chain += " 200D A9", name += "-a9";
  // Eight signs and seven joiners make 15 code points, and there the sequence ends. The next
  // joiner becomes a dot and the sign after it starts afresh.
  EXPECT_EQ(Segments(FromHex(chain + " 200D " + chain + " 200D A9")), Format("[{0}:15].[{0}:15].[a9:1]", name));
  EXPECT_EQ(Segments(std::u16string(1000, 0x200D)), std::string(1000, '.'));

  EmojiParser parser;
  // A position past the end is refused rather than read, and a parser that has found nothing has
  // no code to give.
  size_t position = 5;
  EXPECT_FALSE(parser.ParseEmoji(u"a", position));
  EXPECT_THROW(parser.Code(), OutOfRangeError);
}

}  // namespace
