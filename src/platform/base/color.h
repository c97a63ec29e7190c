// Colours, as floats from 0 to 1 and as bytes. Alpha is straight, and 0 unless it is given: write all four channels.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

#include "platform/base/mathf.h"

namespace Engine {

struct Color {
  float r = 0, g = 0, b = 0, a = 0;

  static constexpr Color Clear() { return {}; }
  static constexpr Color White() { return {1, 1, 1, 1}; }
  static constexpr Color Black() { return {0, 0, 0, 1}; }
  static constexpr Color Gray() { return {0.5f, 0.5f, 0.5f, 1}; }
  static constexpr Color Red() { return {1, 0, 0, 1}; }
  static constexpr Color Green() { return {0, 1, 0, 1}; }
  static constexpr Color Blue() { return {0, 0, 1, 1}; }
  static constexpr Color Yellow() { return {1, 1, 0, 1}; }
  static constexpr Color Cyan() { return {0, 1, 1, 1}; }
  static constexpr Color Magenta() { return {1, 0, 1, 1}; }
  // Each from 0 to 1.
  static Color FromHsv(float hue, float saturation, float value);
  // "#RGB", "#RGBA", "#RRGGBB", "#RRGGBBAA", or a basic name such as "red".
  static std::optional<Color> TryParseHtml(std::string_view text);

  static constexpr Color LerpUnclamped(Color from, Color to, float t) { return from + (to - from) * t; }
  static constexpr Color Lerp(Color from, Color to, float t) { return LerpUnclamped(from, to, Mathf::Clamp01(t)); }

  constexpr Color WithAlpha(float alpha) const { return {r, g, b, alpha}; }
  // "RRGGBBAA".
  std::string ToHex() const;
  std::string ToString(std::string_view format = "F3") const;

  constexpr bool operator==(const Color&) const = default;
  constexpr Color operator+(Color c) const { return {r + c.r, g + c.g, b + c.b, a + c.a}; }
  constexpr Color operator-(Color c) const { return {r - c.r, g - c.g, b - c.b, a - c.a}; }
  constexpr Color operator*(Color c) const { return {r * c.r, g * c.g, b * c.b, a * c.a}; }
  constexpr Color operator*(float s) const { return {r * s, g * s, b * s, a * s}; }
  constexpr Color& operator*=(Color c) { return *this = *this * c; }
};

struct Color32 {
  uint8_t r = 0, g = 0, b = 0, a = 0;

  static constexpr Color32 White() { return {255, 255, 255, 255}; }
  // Rounds to the nearest byte, a half to the even one; NaN gives 0.
  static constexpr Color32 From(Color color) {
    constexpr float kNoFraction = 0x1p23f;  // A float this large has none, so that adding it rounds.
    const auto byte = [](float v) {
      return static_cast<uint8_t>(Mathf::Min(Mathf::Max(v, 0), 1) * 255 + kNoFraction - kNoFraction);
    };
    return {byte(color.r), byte(color.g), byte(color.b), byte(color.a)};
  }

  constexpr Color ToColor() const { return {r / 255.0f, g / 255.0f, b / 255.0f, a / 255.0f}; }
  std::string ToString() const;

  constexpr bool operator==(const Color32&) const = default;
};

}  // namespace Engine
