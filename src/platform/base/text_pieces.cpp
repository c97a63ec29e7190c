/*
 * Cuts, trims, replaces and pads UTF-8 text. The splitting functions share one loop, SplitAt, and
 * differ in how they find the next separator; their pieces are copies. SplitOnce and the trimming
 * functions return views into the caller's text, which must outlive them. Trimming without a
 * character list goes by Unicode white space, while the forms with a list compare single bytes.
 */
#include <algorithm>

#include "platform/base/text.h"

namespace Engine::Text {
namespace {

constexpr size_t kNone = std::string_view::npos;

template <class Find>
std::vector<std::string> SplitAt(std::string_view text, size_t separator_size, Empties empties, Find find) {
  std::vector<std::string> pieces;
  while (true) {
    const size_t end = find(text);
    // When nothing more is found, end is npos and substr takes the whole rest, so the last piece
    // passes through the same test. "a,,b" gives "a", "", "b" with Empties::Keep.
    const std::string_view piece = text.substr(0, end);
    if (!piece.empty() || empties == Empties::Keep) pieces.emplace_back(piece);
    if (end == kNone) return pieces;
    text.remove_prefix(end + separator_size);
  }
}

std::string Padding(std::string_view text, size_t width, char fill) {
  // Width counts characters, not bytes; the min keeps the subtraction from wrapping when the text
  // is already wider.
  return std::string(width == 0 ? 0 : width - std::min(width, Length(text)), fill);
}

}  // namespace

std::vector<std::string> Split(std::string_view text, std::string_view separator, Empties empties) {
  // An empty separator would be found at 0 for ever without shortening the text, so it counts as
  // not found and the text stays whole.
  return SplitAt(text, separator.size(), empties,
                 [&](std::string_view rest) { return separator.empty() ? kNone : rest.find(separator); });
}

std::vector<std::string> SplitAny(std::string_view text, std::string_view separators, Empties empties) {
  // Each byte of separators counts by itself, so they should be ASCII; a longer character would
  // cut others apart.
  return SplitAt(text, 1, empties, [&](std::string_view rest) { return rest.find_first_of(separators); });
}

std::pair<std::string_view, std::string_view> SplitOnce(std::string_view text, std::string_view separator) {
  const size_t at = text.find(separator);
  // Without a separator the first part is everything. Otherwise the cut is at the first one:
  // "a=b=c" gives "a" and "b=c".
  if (at == kNone) return {text, {}};
  return {text.substr(0, at), text.substr(at + separator.size())};
}

std::vector<std::string> Lines(std::string_view text) {
  // "\r\n" must become one character first, or it would count as two line ends with an empty line
  // between.
  std::vector<std::string> lines = SplitAny(Replace(text, "\r\n", "\n"), "\r\n");
  // The end of the last line starts no new one.
  if (lines.back().empty()) lines.pop_back();
  return lines;
}

std::string_view Trim(std::string_view text) { return TrimEnd(TrimStart(text)); }

std::string_view TrimStart(std::string_view text) {
  size_t start = 0;
  for (size_t next = 0; next < text.size() && IsWhiteSpace(DecodeNext(text, next));) start = next;
  return text.substr(start);
}

std::string_view TrimEnd(std::string_view text) {
  size_t end = 0;
  // Decoding runs only forward, so the whole text is read and end remembers where the last visible
  // character stopped.
  for (size_t next = 0; next < text.size();) {
    if (!IsWhiteSpace(DecodeNext(text, next))) end = next;
  }
  return text.substr(0, end);
}

std::string_view Trim(std::string_view text, std::string_view characters) {
  return TrimEnd(TrimStart(text, characters), characters);
}

std::string_view TrimStart(std::string_view text, std::string_view characters) {
  return text.substr(std::min(text.find_first_not_of(characters), text.size()));
}

std::string_view TrimEnd(std::string_view text, std::string_view characters) {
  // When nothing is left, npos + 1 wraps to 0 and the result is empty.
  return text.substr(0, text.find_last_not_of(characters) + 1);
}

bool IsBlank(std::string_view text) { return TrimStart(text).empty(); }

std::string Replace(std::string_view text, std::string_view from, std::string_view to) {
  std::string replaced;
  // The search goes on after each match, so inserted text is not searched again: "aaa" with "aa"
  // to "b" gives "ba". An empty from returns the text unchanged.
  for (size_t at; !from.empty() && (at = text.find(from)) != kNone; text.remove_prefix(at + from.size())) {
    replaced.append(text, 0, at).append(to);
  }
  replaced += text;
  return replaced;
}

std::string PadLeft(std::string_view text, size_t width, char fill) { return Padding(text, width, fill).append(text); }

std::string PadRight(std::string_view text, size_t width, char fill) {
  return std::string(text) + Padding(text, width, fill);
}

}  // namespace Engine::Text
