#include "ui/emoji/emoji_parser.h"

#include <span>

#include "platform/base/checked.h"
#include "platform/base/format.h"
#include "ui/emoji/emoji_property.h"

namespace LumoKit::UI::Emoji {
namespace {

using Flag = EmojiProperty::Flag;

constexpr int32_t kCancelTag = 0xE007F;

struct Word {
  bool Has(int32_t flags) const { return EmojiProperty::Has(prop, flags); }

  int32_t code;
  int32_t size;  // In UTF-16 units.
  int32_t prop;
};

// A lone surrogate is a code point of its own.
Word WordAt(std::u16string_view text, size_t position) {
  const int32_t high = text[position], low = position + 1 < text.size() ? text[position + 1] : 0;
  const bool paired = (high & 0xFC00) == 0xD800 && (low & 0xFC00) == 0xDC00;
  const int32_t code = paired ? 0x10000 + ((high & 0x3FF) << 10 | (low & 0x3FF)) : high;
  return {code, paired ? 2 : 1, EmojiProperty::Get(code)};
}

// What the words so far are to an analyser: none of its sequences, the start of one, one that is finished, or one that
// may still grow.
enum class Verdict { Invalid, Partial, Perfect, Passable };

struct FlagSequence {
  static Verdict Analyse(Word word, bool first) {
    if (!word.Has(Flag::RegionalIndicator)) return Verdict::Invalid;
    return first ? Verdict::Partial : Verdict::Perfect;
  }
};

struct TagSequence {
  static Verdict Analyse(Word word, bool first) {
    if (!word.Has(first ? Flag::Emoji : Flag::TagSpace)) return Verdict::Invalid;
    return word.code == kCancelTag ? Verdict::Perfect : Verdict::Partial;
  }
};

// Elements with joiners between them. An element is: emoji (skin tone | selector keycap? | keycap)?
class ZwjSequence {
 public:
  Verdict Analyse(Word word, bool /*first*/) {
    if (!word.Has(accepted_)) return Verdict::Invalid;
    if (accepted_ == Flag::Emoji) {
      accepted_ = Flag::ZWJ | Flag::Modifier | Flag::Variation | Flag::Key_Cap;
      // Digits, "#" and "*" are no emoji on their own.
      return word.code > 0xFFFD || word.Has(Flag::Extended_Pictographic) ? Verdict::Passable : Verdict::Partial;
    }
    if (word.Has(Flag::ZWJ)) {
      accepted_ = Flag::Emoji;
      return Verdict::Partial;
    }
    accepted_ = word.Has(Flag::Variation) ? Flag::ZWJ | Flag::Key_Cap : Flag::ZWJ;
    return Verdict::Passable;
  }

 private:
  int32_t accepted_ = Flag::Emoji;  // The flags of which the next word needs one.
};

// An analyser that is asked until it first refuses, and then stands by what it said last.
template <class Analyser>
struct Tracked {
  bool Accepts(Word word, bool first) {
    const Verdict answer = open ? analyser.Analyse(word, first) : Verdict::Invalid;
    open = answer != Verdict::Invalid;
    if (open) verdict = answer;
    return open;
  }

  Analyser analyser;
  Verdict verdict = Verdict::Invalid;
  bool open = true;
};

// Runs the three analysers side by side over one candidate.
class AnalyserController {
 public:
  bool Accepts(Word word, bool first) {
    const bool flag = flag_.Accepts(word, first), tag = tag_.Accepts(word, first), zwj = zwj_.Accepts(word, first);
    return flag || tag || zwj;
  }
  bool Any(Verdict verdict) const {
    return flag_.verdict == verdict || tag_.verdict == verdict || zwj_.verdict == verdict;
  }

 private:
  Tracked<FlagSequence> flag_;
  Tracked<TagSequence> tag_;
  Tracked<ZwjSequence> zwj_;
};

}  // namespace

bool EmojiParser::ParseEmoji(std::u16string_view text, size_t& position) {
  AnalyserController analysers;
  std::array<int32_t, kLongestSequence> codes{};
  int32_t count = 0;
  size_t end = position;
  while (end < text.size() && count < kLongestSequence && !analysers.Any(Verdict::Perfect)) {
    const Word word = WordAt(text, end);
    if (!analysers.Accepts(word, count == 0)) break;
    codes[count++] = word.code;
    end += word.size;
  }
  if (!analysers.Any(Verdict::Perfect) && !analysers.Any(Verdict::Passable)) return false;
  _result = codes;
  length_ = count;
  position = end;
  return true;
}

int32_t EmojiParser::Code() const { return Engine::At(std::span(_result).first(length_), 0); }

std::string EmojiParser::ToString() const {
  constexpr int32_t kIgnored = Flag::ZWJ | Flag::Key_Cap | Flag::Variation | Flag::Modifier;
  std::string name;
  for (const int32_t code : std::span(_result).first(length_)) {
    if (EmojiProperty::Has(EmojiProperty::Get(code), kIgnored)) continue;
    if (!name.empty()) name += '-';
    name += Engine::ToText(code, "x");
  }
  return name;
}

}  // namespace LumoKit::UI::Emoji
