/*
 * Makes colours from HSV or HTML text and turns them back into text. Names are looked up as hex
 * and parsed like any other hex. Both hex directions pass through Color32, so they carry 8 bits
 * for each channel.
 */
#include "platform/base/color.h"

#include "platform/base/format.h"
#include "platform/base/numbers.h"
#include "platform/base/text.h"
#include "platform/base/vector.h"

namespace Engine {
namespace {

constexpr std::pair<std::string_view, std::string_view> kNamedColors[] = {
    {"aqua", "#0ff"},      {"black", "#000"},   {"blue", "#00f"},      {"brown", "#a52a2a"}, {"cyan", "#0ff"},
    {"fuchsia", "#f0f"},   {"gray", "#808080"}, {"green", "#008000"},  {"grey", "#808080"},  {"lime", "#0f0"},
    {"magenta", "#f0f"},   {"navy", "#000080"}, {"maroon", "#800000"}, {"olive", "#808000"}, {"orange", "#ffa500"},
    {"purple", "#800080"}, {"red", "#f00"},     {"silver", "#c0c0c0"}, {"teal", "#008080"},  {"white", "#fff"},
    {"yellow", "#ff0"},
};

}  // namespace

Color Color::FromHsv(float hue, float saturation, float value) {
  // Each channel starts at the full value and loses up to value * saturation, depending on its
  // distance round the hue circle. For hue 0 the sectors are 5, 3 and 1, whose clamped minimums
  // are 0, 1 and 1, which leaves pure red.
  const auto channel = [&](float offset) {
    const float sector = Mathf::Repeat(offset + hue * 6, 6);
    return value - value * saturation * Mathf::Clamp01(Mathf::Min(sector, 4 - sector));
  };
  return {channel(5), channel(3), channel(1), 1};
}

std::optional<Color> Color::TryParseHtml(std::string_view text) {
  if (!text.starts_with('#')) {
    for (const auto& [name, hex] : kNamedColors) {
      if (Text::EqualsIgnoreCase(name, text)) return TryParseHtml(hex);
    }
    return std::nullopt;
  }
  text.remove_prefix(1);
  std::string digits;
  // Short forms double each digit, so "0f8" becomes "00ff88"; other lengths are kept and must be 6
  // or 8 to pass below.
  for (const char digit : text) digits.append(text.size() <= 4 ? 2 : 1, digit);
  // Without alpha the colour is opaque.
  if (digits.size() == 6) digits += "ff";
  const auto bits = digits.size() == 8 ? TryParseHex(digits) : std::nullopt;
  if (!bits) return std::nullopt;
  // The cast keeps the low 8 bits: 0x11223344 shifted by 16 is 0x1122, which gives 0x22.
  const auto byte = [&](int shift) { return static_cast<uint8_t>(*bits >> shift); };
  return Color32{byte(24), byte(16), byte(8), byte(0)}.ToColor();
}

std::string Color::ToHex() const {
  const Color32 bytes = Color32::From(*this);
  return Format("{0:X2}{1:X2}{2:X2}{3:X2}", bytes.r, bytes.g, bytes.b, bytes.a);
}

std::string Color::ToString(std::string_view format) const { return "RGBA" + Vector4{r, g, b, a}.ToString(format); }

std::string Color32::ToString() const { return Format("RGBA({0}, {1}, {2}, {3})", r, g, b, a); }

}  // namespace Engine
