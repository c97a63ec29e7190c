// Regular expressions over UTF-8, in ICU's syntax. A Regex never changes, so threads may share one.
// A bad pattern raises ArgumentError, and a match that backtracks without end raises TimeoutError.
#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace Engine {

struct RegexMatch {
  size_t begin = 0;  // In bytes, as is `end`.
  size_t end = 0;
  std::vector<std::optional<std::string>> groups;  // The whole match first; absent for a group that took no part.

  const std::string& Value() const { return *groups[0]; }
  // Empty for a group that took no part or does not exist.
  std::string Group(size_t number) const { return number < groups.size() ? groups[number].value_or("") : ""; }
};

class Regex {
 public:
  // Options go into the pattern: "(?i)" ignores case, "(?m)" anchors at lines, "(?s)" lets a dot match a line's end.
  explicit Regex(std::string_view pattern);

  bool IsMatch(std::string_view text) const { return Match(text).has_value(); }
  std::optional<RegexMatch> Match(std::string_view text) const;
  std::optional<RegexMatch> MatchWhole(std::string_view text) const;
  std::vector<RegexMatch> Matches(std::string_view text) const;

  // In `replacement`, "$0" to "$9" are groups and "$$" is a dollar sign.
  std::string Replace(std::string_view text, std::string_view replacement) const;
  std::string Replace(std::string_view text, const std::function<std::string(const RegexMatch&)>& replacement) const;
  std::vector<std::string> Split(std::string_view text) const;

  // A pattern that matches exactly this text.
  static std::string Escape(std::string_view text);

 private:
  struct Pattern;
  std::shared_ptr<const Pattern> pattern_;
};

}  // namespace Engine
