/*
 * Writes bytes as hexadecimal, Base64 or percent-escaped text and reads them back. FromHex and
 * FromBase64 raise FormatError for input they cannot read, while PercentDecode leaves a malformed
 * escape as it stands. HexByte serves both the hexadecimal and the percent reader, and OpenSSL
 * does the Base64 conversion itself.
 */
#include <openssl/evp.h>

#include "platform/base/errors.h"
#include "platform/base/numbers.h"
#include "platform/base/text.h"

namespace Engine::Text {
namespace {

std::optional<char> HexByte(std::string_view digits) {
  const auto value = digits.size() == 2 ? TryParseHex(digits) : std::nullopt;
  if (!value) return std::nullopt;
  return static_cast<char>(*value);
}

bool IsLetterOrDigit(char c) { return IsDigit(c) || AsciiLower(c) != AsciiUpper(c); }

}  // namespace

std::string ToHex(std::string_view bytes) {
  constexpr std::string_view kDigits = "0123456789abcdef";
  std::string hex;
  hex.reserve(bytes.size() * 2);
  // The byte must be unsigned, or values from 0x80 up could index kDigits with a negative number.
  for (const unsigned char byte : bytes) hex += {kDigits[byte >> 4], kDigits[byte & 15]};
  return hex;
}

Bytes FromHex(std::string_view hex) {
  Bytes bytes;
  // With an odd length the last piece has one digit, which HexByte refuses: "4a4" throws at "4".
  for (size_t at = 0; at < hex.size(); at += 2) {
    const auto byte = HexByte(hex.substr(at, 2));
    if (!byte) throw FormatError("the text is not hexadecimal bytes");
    bytes += *byte;
  }
  return bytes;
}

std::string ToBase64(std::string_view bytes) {
  // Three bytes, or a last part of three, take four characters: 5 bytes give (5 + 2) / 3 * 4 = 8.
  // EVP_EncodeBlock also writes a closing zero, which lands on the string's own terminator.
  std::string text((bytes.size() + 2) / 3 * 4, '\0');
  EVP_EncodeBlock(reinterpret_cast<uint8_t*>(text.data()), reinterpret_cast<const uint8_t*>(bytes.data()),
                  Narrow<int>(bytes.size()));
  return text;
}

Bytes FromBase64(std::string_view base64) {
  std::string text(base64);
  std::erase_if(text, [](char c) { return c == ' ' || c == '\t' || c == '\r' || c == '\n'; });
  // The library reads "=" as zero bits wherever it stands, so the padding is checked here.
  const std::string_view digits = TrimEnd(text, "=");
  const size_t padding = text.size() - digits.size();
  bool valid = text.size() % 4 == 0 && padding <= 2;
  for (const char c : digits) valid &= IsLetterOrDigit(c) || c == '+' || c == '/';
  if (!valid) throw FormatError("the text is not Base64");
  Bytes bytes(text.size() / 4 * 3, '\0');
  EVP_DecodeBlock(reinterpret_cast<uint8_t*>(bytes.data()), reinterpret_cast<const uint8_t*>(text.data()),
                  Narrow<int>(text.size()));
  // The library decodes padding to zero bytes: "TWE=" gives 3 bytes, of which 3 - 1 = 2 are kept.
  bytes.resize(bytes.size() - padding);
  return bytes;
}

std::string PercentEncode(std::string_view text, std::string_view keep) {
  std::string encoded;
  for (const char c : text) {
    if (IsLetterOrDigit(c) || Contains("-._~", {&c, 1}) || Contains(keep, {&c, 1})) {
      encoded += c;
    } else {
      // Escapes go byte by byte, so é in UTF-8 becomes %C3%A9.
      encoded += "%" + ToText(static_cast<uint8_t>(c), "X2");
    }
  }
  return encoded;
}

std::string PercentDecode(std::string_view text) {
  std::string decoded;
  for (size_t at = 0; at < text.size(); ++at) {
    // A '%' at the very end gets an empty view from substr, so it is kept as a plain '%'.
    const auto byte = text[at] == '%' ? HexByte(text.substr(at + 1, 2)) : std::nullopt;
    decoded += byte.value_or(text[at]);
    if (byte) at += 2;
  }
  return decoded;
}

}  // namespace Engine::Text
