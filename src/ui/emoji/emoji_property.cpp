/*
 * Looks up the flags of a code point by binary search in a sorted table of runs.
 */
#include "ui/emoji/emoji_property.h"

#include <algorithm>
#include <iterator>

namespace LumoKit::UI::Emoji {

int32_t EmojiProperty::Get(int32_t word) {
  struct Run {
    int32_t first, last, flags;
  };
  // Ascending and disjoint; written by tools/codegen/emoji_runs.py.
  static constexpr Run kRuns[] = {
#include "ui/emoji/emoji_runs.inc"
  };
  // Finds the first run that does not end before the word. For a word in a gap that run starts too
  // late, hence the check of its start.
  const Run* run = std::ranges::lower_bound(kRuns, word, {}, &Run::last);
  return run != std::end(kRuns) && run->first <= word ? run->flags : 0;
}

}  // namespace LumoKit::UI::Emoji
