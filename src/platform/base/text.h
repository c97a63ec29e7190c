// UTF-8 text. Lengths and positions count characters (code points) unless they say bytes. Any bytes are safe to pass:
// each one that is not valid UTF-8 counts as one U+FFFD.
#pragma once

#include <cstddef>
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "platform/base/bytes.h"
#include "platform/base/format.h"

namespace Engine::Text {

inline constexpr char32_t kReplacement = 0xFFFD;

// Characters

// Decodes the character at the byte `offset`, which must be inside the text, and moves `offset` past it.
char32_t DecodeNext(std::string_view text, size_t& offset);
void AppendUtf8(std::string& out, char32_t character);
std::u32string Decode(std::string_view text);
std::string Encode(std::u32string_view characters);
std::u16string ToUtf16(std::string_view text);
std::string FromUtf16(std::u16string_view units);
bool IsValidUtf8(std::string_view text);
std::string Sanitise(std::string_view text);
std::string_view WithoutByteOrderMark(std::string_view text);

size_t Length(std::string_view text);
// These stop at the text's end.
size_t ByteOffset(std::string_view text, size_t characters);
std::string_view Left(std::string_view text, size_t count);
std::string_view Substring(std::string_view text, size_t start, size_t count = std::string_view::npos);

constexpr bool IsDigit(char c) { return c >= '0' && c <= '9'; }
constexpr char AsciiLower(char c) { return c >= 'A' && c <= 'Z' ? static_cast<char>(c - 'A' + 'a') : c; }
constexpr char AsciiUpper(char c) { return c >= 'a' && c <= 'z' ? static_cast<char>(c - 'a' + 'A') : c; }
bool IsWhiteSpace(char32_t character);

// Pieces

enum class Empties { Keep, Drop };

std::vector<std::string> Split(std::string_view text, std::string_view separator, Empties empties = Empties::Keep);
// Splits at each byte that is one of `separators`.
std::vector<std::string> SplitAny(std::string_view text, std::string_view separators, Empties empties = Empties::Keep);
// What stands before and after the first separator; with none, the whole text and nothing.
std::pair<std::string_view, std::string_view> SplitOnce(std::string_view text, std::string_view separator);
// Lines end in LF, CR or CRLF; the last needs no end.
std::vector<std::string> Lines(std::string_view text);

// Joins anything that Format can print.
template <class Range>
std::string Join(std::string_view separator, const Range& items) {
  std::string text;
  std::string_view before;
  for (const auto& item : items) {
    text += std::exchange(before, separator);
    FormatArgument(item).AppendTo(text, {});
  }
  return text;
}

// These remove Unicode white space, or else the given ASCII characters. The result is a view into the argument.
std::string_view Trim(std::string_view text);
std::string_view TrimStart(std::string_view text);
std::string_view TrimEnd(std::string_view text);
std::string_view Trim(std::string_view text, std::string_view characters);
std::string_view TrimStart(std::string_view text, std::string_view characters);
std::string_view TrimEnd(std::string_view text, std::string_view characters);

bool IsBlank(std::string_view text);
inline bool IsNullOrEmpty(const std::optional<std::string>& text) { return !text || text->empty(); }
inline bool Contains(std::string_view text, std::string_view part) { return text.find(part) != std::string_view::npos; }
// Replaces every occurrence; an empty `from` occurs nowhere.
std::string Replace(std::string_view text, std::string_view from, std::string_view to);
std::string PadLeft(std::string_view text, size_t width, char fill = ' ');
std::string PadRight(std::string_view text, size_t width, char fill = ' ');

// Case and order, the same in every locale

std::string ToLower(std::string_view text);
std::string ToUpper(std::string_view text);
int CompareIgnoreCase(std::string_view a, std::string_view b);
bool EqualsIgnoreCase(std::string_view a, std::string_view b);
bool StartsWithIgnoreCase(std::string_view text, std::string_view prefix);
// Dictionary order, as people expect of a sorted list: "a" < "B" < "c".
int Collate(std::string_view a, std::string_view b);

// Bytes as text. The decoders of hex and Base64 raise FormatError.

std::string ToHex(std::string_view bytes);  // In lower case.
Bytes FromHex(std::string_view hex);
std::string ToBase64(std::string_view bytes);
Bytes FromBase64(std::string_view base64);
// Escapes all but letters, digits, "-._~" and the characters of `keep`.
std::string PercentEncode(std::string_view text, std::string_view keep = {});
// A malformed escape stays as it is, and so does "+".
std::string PercentDecode(std::string_view text);

}  // namespace Engine::Text
