// Numbers from text and from other numbers, with no undefined behaviour and no locale.
#pragma once

#include <concepts>
#include <cstdint>
#include <limits>
#include <optional>
#include <string>
#include <string_view>
#include <utility>

namespace Engine {

// For any integer type, float and double. The whole text must be one decimal number that fits the type; white space
// round it and a sign are allowed. A float may have an exponent, or be "NaN", "Infinity" or "-Infinity".
template <class Number>
std::optional<Number> TryParse(std::string_view text);

// The same, raising FormatError for what is no number and OverflowError for one that does not fit.
template <class Number>
Number Parse(std::string_view text);

// Hexadecimal digits alone, with no prefix.
std::optional<uint64_t> TryParseHex(std::string_view text);
// "true" or "false" in any case.
std::optional<bool> TryParseBool(std::string_view text);

double RoundHalfToEven(double value, int32_t places = 0);
float RoundHalfToEven(float value, int32_t places = 0);

// Cuts off the fraction. A value beyond the type gives the nearest limit, and NaN gives 0.
template <std::integral Integer = int32_t>
constexpr Integer ToInt(double value) {
  using Limits = std::numeric_limits<Integer>;
  if (value >= static_cast<double>(Limits::max())) return Limits::max();
  if (value <= static_cast<double>(Limits::min())) return Limits::min();
  return value == value ? static_cast<Integer>(value) : 0;
}

[[noreturn]] void ThrowOverflow(std::string_view number);

// Converts between integer types; raises OverflowError when the value does not fit.
template <std::integral To, std::integral From>
constexpr To Narrow(From value) {
  if (!std::in_range<To>(value)) ThrowOverflow(std::to_string(value));
  return static_cast<To>(value);
}

// Arithmetic that wraps round, for values from outside that may overflow.
template <std::integral T>
constexpr T WrappingAdd(T a, T b) {
  return static_cast<T>(static_cast<uint64_t>(a) + static_cast<uint64_t>(b));
}
template <std::integral T>
constexpr T WrappingSubtract(T a, T b) {
  return static_cast<T>(static_cast<uint64_t>(a) - static_cast<uint64_t>(b));
}
template <std::integral T>
constexpr T WrappingMultiply(T a, T b) {
  return static_cast<T>(static_cast<uint64_t>(a) * static_cast<uint64_t>(b));
}

}  // namespace Engine
