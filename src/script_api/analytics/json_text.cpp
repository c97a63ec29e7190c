/*
 * Each function appends one JSON scalar to the end of the caller's buffer and leaves what is
 * already there as it was.
 */
#include "script_api/analytics/json_text.h"

#include <charconv>
#include <cmath>

#include "platform/base/format.h"
#include "platform/base/text.h"

using namespace Engine;

namespace Match3 {

void AppendJsonString(std::string& out, std::string_view text) {
  // The two literals run in parallel: a character's index in the first picks the letter in the
  // second, so a line feed, at index 4, is written as \n.
  constexpr std::u32string_view kEscaped = U"\"\\\b\f\n\r\t";
  constexpr std::string_view kEscapes = "\"\\bfnrt";
  out += '"';
  for (size_t offset = 0; offset < text.size();) {
    const char32_t character = Text::DecodeNext(text, offset);
    if (const size_t escape = kEscaped.find(character); escape != kEscaped.npos) {
      out += {'\\', kEscapes[escape]};
    } else if (character < U' ') {
      out += "\\u" + ToText(static_cast<int32_t>(character), "x4");
    } else {
      Text::AppendUtf8(out, character);
    }
  }
  out += '"';
}

void AppendJsonInteger(std::string& out, int64_t value) {
  char digits[24];
  out.append(digits, std::to_chars(digits, std::end(digits), value).ptr);
}

void AppendJsonNumber(std::string& out, double value) {
  if (!std::isfinite(value)) return AppendJsonString(out, ToText(value));
  const size_t start = out.size();
  FormatArgument(value).AppendTo(out, {});
  // The search begins at start, because a dot or an "e" in earlier text would otherwise count as
  // this number's.
  if (out.find_first_of(".eE", start) == out.npos) out += ".0";
}

}  // namespace Match3
