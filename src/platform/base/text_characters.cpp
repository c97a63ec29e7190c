/*
 * Turns UTF-8 text into characters and back, and builds counting, slicing, case mapping and
 * comparison on that. Text is read through a byte offset that TryDecodeNext moves forward;
 * DecodeNext puts kReplacement where it reports a bad byte, and AppendUtf8 does the same for
 * values that UTF-8 cannot hold. Malformed input is thus replaced rather than raised as an error.
 * Lengths and positions given by callers count characters, not bytes. The one shared object is the
 * root collator, made on first use.
 */
#include <algorithm>
#include <memory>

#include <unicode/coll.h>
#include <unicode/uchar.h>
#include <unicode/utf16.h>
#include <unicode/utf8.h>

#include "platform/base/errors.h"
#include "platform/base/numbers.h"
#include "platform/base/text.h"

namespace Engine::Text {
namespace {

// Negative for a byte that starts no valid character.
UChar32 TryDecodeNext(std::string_view text, size_t& offset) {
  // The offset must lie below text.size(), because U8_NEXT reads the first byte without a check.
  const auto* bytes = reinterpret_cast<const uint8_t*>(text.data()) + offset;
  const auto available = static_cast<int32_t>(std::min<size_t>(text.size() - offset, U8_MAX_LENGTH));
  int32_t used = 0;
  UChar32 character = 0;
  U8_NEXT(bytes, used, available, character);
  // A bad sequence costs one byte, however many U8_NEXT looked at: E2 82 41 gives two failures and
  // then 'A'.
  offset += character < 0 ? 1 : static_cast<size_t>(used);
  return character;
}

std::string MapCharacters(std::string_view text, UChar32 (*map)(UChar32)) {
  std::string mapped;
  mapped.reserve(text.size());
  for (size_t offset = 0; offset < text.size();) {
    AppendUtf8(mapped, static_cast<char32_t>(map(static_cast<UChar32>(DecodeNext(text, offset)))));
  }
  return mapped;
}

const icu::Collator& RootCollator() {
  // Made once, even when several threads arrive together; if the making throws, the next call
  // tries again.
  static const std::unique_ptr<icu::Collator> collator = [] {
    UErrorCode status = U_ZERO_ERROR;
    std::unique_ptr<icu::Collator> made(icu::Collator::createInstance(icu::Locale::getRoot(), status));
    if (U_FAILURE(status)) throw InvalidOperationError(Format("no collation data: {0}", u_errorName(status)));
    return made;
  }();
  return *collator;
}

}  // namespace

char32_t DecodeNext(std::string_view text, size_t& offset) {
  const UChar32 character = TryDecodeNext(text, offset);
  return character < 0 ? kReplacement : static_cast<char32_t>(character);
}

void AppendUtf8(std::string& out, char32_t character) {
  // U8_APPEND_UNSAFE checks nothing, so values past U+10FFFF and surrogates must be replaced
  // before it.
  if (character > UCHAR_MAX_VALUE || U_IS_SURROGATE(character)) character = kReplacement;
  char bytes[U8_MAX_LENGTH];
  size_t count = 0;
  U8_APPEND_UNSAFE(bytes, count, character);
  out.append(bytes, count);
}

std::u32string Decode(std::string_view text) {
  std::u32string characters;
  for (size_t offset = 0; offset < text.size();) characters += DecodeNext(text, offset);
  return characters;
}

std::string Encode(std::u32string_view characters) {
  std::string text;
  for (char32_t character : characters) AppendUtf8(text, character);
  return text;
}

std::u16string ToUtf16(std::string_view text) {
  std::u16string units;
  for (size_t offset = 0; offset < text.size();) {
    const char32_t character = DecodeNext(text, offset);
    if (U_IS_BMP(character)) {
      units += static_cast<char16_t>(character);
    } else {
      // A character above U+FFFF takes two units: U+1F600 becomes D83D DE00.
      units += {U16_LEAD(character), U16_TRAIL(character)};
    }
  }
  return units;
}

std::string FromUtf16(std::u16string_view units) {
  std::string text;
  for (size_t offset = 0; offset < units.size();) {
    UChar32 character = 0;
    U16_NEXT(units, offset, units.size(), character);
    // An unpaired surrogate leaves U16_NEXT unchanged, and AppendUtf8 then replaces it.
    AppendUtf8(text, static_cast<char32_t>(character));
  }
  return text;
}

bool IsValidUtf8(std::string_view text) {
  for (size_t offset = 0; offset < text.size();) {
    // DecodeNext would not do here, since kReplacement may also stand in the text itself.
    if (TryDecodeNext(text, offset) < 0) return false;
  }
  return true;
}

std::string Sanitise(std::string_view text) {
  // The map changes nothing; decoding and encoding again is what replaces the bad bytes.
  return MapCharacters(text, [](UChar32 character) { return character; });
}

std::string_view WithoutByteOrderMark(std::string_view text) {
  return text.substr(text.starts_with("\xEF\xBB\xBF") ? 3 : 0);
}

size_t Length(std::string_view text) {
  size_t count = 0;
  for (size_t offset = 0; offset < text.size(); ++count) DecodeNext(text, offset);
  return count;
}

// Stops at the end of the text when there are fewer characters, so the result is a valid start for
// substr.
size_t ByteOffset(std::string_view text, size_t characters) {
  size_t offset = 0;
  for (; characters > 0 && offset < text.size(); --characters) DecodeNext(text, offset);
  return offset;
}

std::string_view Left(std::string_view text, size_t count) { return text.substr(0, ByteOffset(text, count)); }

std::string_view Substring(std::string_view text, size_t start, size_t count) {
  return Left(text.substr(ByteOffset(text, start)), count);
}

bool IsWhiteSpace(char32_t character) { return u_isUWhiteSpace(static_cast<UChar32>(character)); }

std::string ToLower(std::string_view text) { return MapCharacters(text, u_tolower); }
// The mapping is one character to one, whatever the language, so ß, whose capital form is two
// letters, stays ß.
std::string ToUpper(std::string_view text) { return MapCharacters(text, u_toupper); }

int CompareIgnoreCase(std::string_view a, std::string_view b) {
  size_t in_a = 0;
  size_t in_b = 0;
  while (in_a < a.size() && in_b < b.size()) {
    // Capitals are compared, so '_' sorts after the letters.
    const UChar32 from_a = u_toupper(static_cast<UChar32>(DecodeNext(a, in_a)));
    const UChar32 from_b = u_toupper(static_cast<UChar32>(DecodeNext(b, in_b)));
    if (from_a != from_b) return from_a < from_b ? -1 : 1;
  }
  // At least one text is used up here, and the one with characters left is the greater: "abc"
  // against "AB" gives 1 - 0 = 1.
  return (in_a < a.size()) - (in_b < b.size());
}

bool EqualsIgnoreCase(std::string_view a, std::string_view b) { return CompareIgnoreCase(a, b) == 0; }

bool StartsWithIgnoreCase(std::string_view text, std::string_view prefix) {
  return EqualsIgnoreCase(Left(text, Length(prefix)), prefix);
}

// Orders by the root collation rules instead of character values, so "a" comes before "B".
int Collate(std::string_view a, std::string_view b) {
  UErrorCode status = U_ZERO_ERROR;
  return RootCollator().compareUTF8({a.data(), Narrow<int32_t>(a.size())}, {b.data(), Narrow<int32_t>(b.size())},
                                    status);
}

}  // namespace Engine::Text
