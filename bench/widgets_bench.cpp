/*
 * Checks that the emoji parser allocates nothing for a chat line and that its time grows in
 * proportion to the length of a text, also for emoji joined without end.
 */
#include "bench/bench.h"
#include "ui/emoji/emoji_parser.h"

namespace {

using LumoKit::UI::Emoji::EmojiParser;

std::u16string Repeated(std::u16string_view piece, int times) {
  std::u16string text;
  while (times-- > 0) text += piece;
  return text;
}

void Segment(EmojiParser& parser, std::u16string_view text) {
  // True adds 0, so ParseEmoji must then have moved the position itself, or the loop would not
  // end. False adds 1 and steps over one code unit.
  for (size_t position = 0; position < text.size();) position += !parser.ParseEmoji(text, position);
  Bench::Keep(parser);
}

// The floor is the same number of characters in a hundred short texts.
void CompareGrowth(Bench::Group& bench, std::string_view name, std::u16string_view piece) {
  EmojiParser parser;
  const std::u16string brief = Repeated(piece, 100), lengthy = Repeated(brief, 100);
  const auto each_brief = [&] {
    for (int i = 0; i < 100; ++i) Segment(parser, brief);
  };
  bench.Compare(name, 1.3, [&] { Segment(parser, lengthy); }, each_brief, lengthy.size());
}

}  // namespace

LUMO_BENCH(emoji, bench) {
  constexpr std::u16string_view kChat =
      u"Well played 😀 👍🏽 thanks for the ❤️ from 👨‍👩‍👧 in 🇯🇵 关卡 12 ";
  EmojiParser parser;
  bench.Allocations("segment a chat line: allocations", 0, [&] { Segment(parser, kChat); });
  CompareGrowth(bench, "segment a text 100 times as long, a unit", kChat);
  CompareGrowth(bench, "the same for an endless joiner chain", u"😀\u200D");
}
