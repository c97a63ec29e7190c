/*
 * Reads numbers and truth values from text, and rounds floating-point numbers. TryParse and Parse
 * both go through Read, which settles white space, sign and the permitted words before ReadWhole
 * converts the rest; they differ only in how they report its error code.
 */
#include "platform/base/numbers.h"

#include <charconv>
#include <cmath>

#include "platform/base/errors.h"
#include "platform/base/format.h"
#include "platform/base/text.h"

namespace Engine {
namespace {

template <class Number, class... Base>
std::errc ReadWhole(std::string_view text, Number& value, Base... base) {
  const char* end = text.data() + text.size();
  const auto result = std::from_chars(text.data(), end, value, base...);
  // from_chars stops at the first character it cannot use, so "12x" ends short and is invalid,
  // even when the digits before the stop overflow.
  return result.ptr == end ? result.ec : std::errc::invalid_argument;
}

template <class Number>
std::errc Read(std::string_view text, Number& value) {
  text = Text::Trim(text, " \t\n\v\f\r");
  const bool negative = text.starts_with('-');
  const std::string_view digits = text.substr(negative || text.starts_with('+') ? 1 : 0);
  const bool is_word = std::floating_point<Number> && (text == "NaN" || digits == "Infinity");
  // Without this check from_chars would take its own spellings such as "inf", and "+-5" would pass
  // once the plus is cut off.
  if (!is_word && (digits.empty() || !(Text::IsDigit(digits[0]) || digits[0] == '.'))) {
    return std::errc::invalid_argument;
  }
  if constexpr (std::is_unsigned_v<Number>) {
    // from_chars takes no minus for unsigned types, so the digits are read alone: "-0" gives 0 and
    // "-5" is out of range.
    const std::errc error = ReadWhole(digits, value);
    return error == std::errc() && negative && value != 0 ? std::errc::result_out_of_range : error;
  }
  return ReadWhole(negative ? text : digits, value);
}

}  // namespace

template <class Number>
std::optional<Number> TryParse(std::string_view text) {
  Number value{};
  if (Read(text, value) != std::errc()) return std::nullopt;
  return value;
}

template <class Number>
Number Parse(std::string_view text) {
  Number value{};
  const std::errc error = Read(text, value);
  if (error == std::errc::result_out_of_range) ThrowOverflow(text);
  if (error != std::errc()) {
    throw FormatError(Format("\"{0}\" is not {1}", text, std::integral<Number> ? "a whole number" : "a number"));
  }
  return value;
}

// The templates are defined in this source file, so a type needs a line here to link.
#define INSTANTIATE(Number)                                  \
  template std::optional<Number> TryParse(std::string_view); \
  template Number Parse(std::string_view)
INSTANTIATE(int8_t);
INSTANTIATE(uint8_t);
INSTANTIATE(int16_t);
INSTANTIATE(uint16_t);
INSTANTIATE(int32_t);
INSTANTIATE(uint32_t);
INSTANTIATE(int64_t);
INSTANTIATE(uint64_t);
INSTANTIATE(float);
INSTANTIATE(double);

std::optional<uint64_t> TryParseHex(std::string_view text) {
  uint64_t value = 0;
  if (ReadWhole(text, value, 16) != std::errc()) return std::nullopt;
  return value;
}

std::optional<bool> TryParseBool(std::string_view text) {
  text = Text::Trim(text);
  if (Text::EqualsIgnoreCase(text, "true")) return true;
  if (Text::EqualsIgnoreCase(text, "false")) return false;
  return std::nullopt;
}

double RoundHalfToEven(double value, int32_t places) {
  if (places == 0) return std::nearbyint(value);
  const double scale = std::pow(10.0, places);
  // With 2 places 0.125 becomes 12.5, then 12, then 0.12: nearbyint picks the even neighbour in
  // the default rounding mode.
  const double rounded = std::nearbyint(value * scale) / scale;
  // An extreme `places` makes the scale zero or infinite; the value then comes back unchanged.
  return std::isfinite(rounded) ? rounded : value;
}

float RoundHalfToEven(float value, int32_t places) {
  return static_cast<float>(RoundHalfToEven(static_cast<double>(value), places));
}

void ThrowOverflow(std::string_view number) { throw OverflowError(Format("{0} does not fit its type", number)); }

}  // namespace Engine
