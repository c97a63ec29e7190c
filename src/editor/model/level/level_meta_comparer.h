// Whether two levels, in their persisted form, have the same board and the same drop rules, and if not, where they
// first differ. The moves, the level type and its settings, the spawn items and the pages' targets are not compared.
#pragma once

#include <set>
#include <string>

#include "editor/model/level/level_meta.h"

namespace Match3Editor {

class LevelMetaComparer {
 public:
  // The one option is "ignore_targets".
  using Options = std::set<std::string, std::less<>>;

  static bool Equals(const LevelMeta& a, const LevelMeta& b, const Options& options = {});
  // "difference by <key>:\n a = <value>\n b = <value>", of the last comparison that found one.
  static const std::string& FirstDifferenceOfEquals();
};

}  // namespace Match3Editor
