/*
 * Runs ICU regular expressions over UTF-8 text. The constructor compiles the pattern once; each
 * query then makes its own Search, which holds the changing state of ICU's matcher, so the
 * compiled pattern is only read. Matches gathers its whole list first, and Replace and Split walk
 * that list, copying the text between.
 */
#include "platform/base/regex.h"

#include <unicode/regex.h>

#include "platform/base/errors.h"
#include "platform/base/numbers.h"
#include "platform/base/text.h"

namespace Engine {
namespace {

// In ICU's units of ten thousand steps: a few seconds at the most.
constexpr int32_t kStepLimit = 10'000;

// One pass over one text. It copies neither the text nor the pattern, so both must outlive it.
class Search {
 public:
  Search(const icu::RegexPattern& pattern, std::string_view text)
      : text_(text),
        input_(utext_openUTF8(nullptr, text.data(), static_cast<int64_t>(text.size()), &status_)),
        matcher_(pattern.matcher(status_)) {
    // Must come before matcher_ is used, which is null when ICU could not make it.
    Check();
    matcher_->reset(input_.getAlias());
    matcher_->setTimeLimit(kStepLimit, status_);
  }

  std::optional<RegexMatch> Next() { return Result(matcher_->find(status_)); }
  std::optional<RegexMatch> Whole() { return Result(matcher_->matches(status_)); }

 private:
  void Check() const {
    if (U_FAILURE(status_)) throw TimeoutError(Format("a regular expression gave up: {0}", u_errorName(status_)));
  }

  std::optional<RegexMatch> Result(bool found) {
    Check();
    if (!found) return std::nullopt;
    // ICU counts positions in a UTF-8 input in bytes, so they fit text_ directly.
    RegexMatch match{static_cast<size_t>(matcher_->start64(status_)), static_cast<size_t>(matcher_->end64(status_))};
    for (int32_t group = 0; group <= matcher_->groupCount(); ++group) {
      const int64_t begin = matcher_->start64(group, status_);
      const int64_t size = matcher_->end64(group, status_) - begin;
      auto& value = match.groups.emplace_back();
      // A group that took no part starts at -1 and stays absent, unlike one that matched empty
      // text.
      if (begin >= 0) value = text_.substr(static_cast<size_t>(begin), static_cast<size_t>(size));
    }
    return match;
  }

  // Comes first, because the initialisers of the members below write to it.
  UErrorCode status_ = U_ZERO_ERROR;
  std::string_view text_;
  icu::LocalUTextPointer input_;
  std::unique_ptr<icu::RegexMatcher> matcher_;
};

std::string Expand(std::string_view replacement, const RegexMatch& match) {
  std::string text;
  for (size_t at = 0; at < replacement.size(); ++at) {
    // Zero means that no escape starts here. It also covers a `$` at the very end, which is copied
    // as it is.
    const char next = replacement[at] == '$' && at + 1 < replacement.size() ? replacement[at + 1] : '\0';
    if (Text::IsDigit(next)) {
      // One digit only: "$12" is group 1 and then "2".
      text += match.Group(static_cast<size_t>(replacement[++at] - '0'));
    } else {
      text += replacement[next == '$' ? ++at : at];
    }
  }
  return text;
}

}  // namespace

struct Regex::Pattern {
  std::unique_ptr<icu::RegexPattern> compiled;
};

Regex::Regex(std::string_view pattern) {
  UErrorCode status = U_ZERO_ERROR;
  const auto source = icu::UnicodeString::fromUTF8({pattern.data(), Narrow<int32_t>(pattern.size())});
  std::unique_ptr<icu::RegexPattern> compiled(icu::RegexPattern::compile(source, 0, status));
  if (U_FAILURE(status)) throw ArgumentError(Format("bad pattern \"{0}\": {1}", pattern, u_errorName(status)));
  pattern_ = std::make_shared<Pattern>(Pattern{std::move(compiled)});
}

std::optional<RegexMatch> Regex::Match(std::string_view text) const { return Search(*pattern_->compiled, text).Next(); }

std::optional<RegexMatch> Regex::MatchWhole(std::string_view text) const {
  return Search(*pattern_->compiled, text).Whole();
}

std::vector<RegexMatch> Regex::Matches(std::string_view text) const {
  std::vector<RegexMatch> matches;
  // One Search serves the whole loop, since each find goes on from the last match.
  Search search(*pattern_->compiled, text);
  while (auto match = search.Next()) matches.push_back(std::move(*match));
  return matches;
}

std::string Regex::Replace(std::string_view text, std::string_view replacement) const {
  return Replace(text, [&](const RegexMatch& match) { return Expand(replacement, match); });
}

std::string Regex::Replace(std::string_view text,
                           const std::function<std::string(const RegexMatch&)>& replacement) const {
  std::string replaced;
  size_t done = 0;
  for (const RegexMatch& match : Matches(text)) {
    // Matches come in order and do not overlap, so `done` is never beyond match.begin.
    replaced.append(text, done, match.begin - done).append(replacement(match));
    done = match.end;
  }
  return replaced.append(text, done);
}

std::vector<std::string> Regex::Split(std::string_view text) const {
  std::vector<std::string> pieces;
  size_t done = 0;
  for (const RegexMatch& match : Matches(text)) {
    pieces.emplace_back(text.substr(done, match.begin - done));
    done = match.end;
  }
  // Added even when empty: splitting "a,b," at "," gives "a", "b" and "".
  pieces.emplace_back(text.substr(done));
  return pieces;
}

std::string Regex::Escape(std::string_view text) {
  std::string escaped;
  for (const char c : text) {
    // `-` and `&` have a meaning inside a set, `#` and the space under "(?x)".
    if (Text::Contains(R"(\^$.|?*+()[]{}-&# )", {&c, 1})) escaped += '\\';
    escaped += c;
  }
  return escaped;
}

}  // namespace Engine
