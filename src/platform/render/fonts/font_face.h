// One font file, opened with FreeType and shaped with HarfBuzz. Every length is in ems, so one shaping serves all
// sizes.
#pragma once

#include <compare>
#include <cstdint>
#include <map>
#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace Engine {

// What one character of a shaped run looks like. A character has at most one picture even where the font builds it of
// several glyphs, and none where a ligature has swallowed it.
struct ShapedCharacter {
  static constexpr uint32_t kNoPicture = UINT32_MAX;

  uint32_t picture = kNoPicture;
  float advance = 0;
  float offset_x = 0;
  float offset_y = 0;
};

// How a picture is turned into pixels.
struct RasterStyle {
  static constexpr int32_t kPhases = 4;

  uint16_t pixel_size = 0;
  uint8_t phase = 0;  // Shift to the right, in 1/kPhases of a pixel.
  bool embolden = false;
  bool slant = false;

  bool operator==(const RasterStyle&) const = default;
};

// Coverage, bottom row first. `left` and `bottom` place it relative to the pen on the baseline.
struct GlyphBitmap {
  int32_t left = 0;
  int32_t bottom = 0;
  int32_t width = 0;
  int32_t height = 0;
  std::vector<uint8_t> coverage;
};

class FontFace {
 public:
  // What is not a scalable font is a FormatError.
  static std::unique_ptr<FontFace> FromBytes(std::string_view bytes);
  static std::unique_ptr<FontFace> FromFile(const std::string& path);
  ~FontFace();

  // Never the same for two faces, even after one is gone.
  uint32_t Id() const { return id_; }
  bool HasCharacter(char32_t code) const;
  float Ascent() const;
  float Descent() const;  // Positive: below the baseline.

  // Shapes the `out.size()` characters of `text` from `start`, all of one direction. The rest of the text
  // is context: it decides how Arabic letters join across a change of style.
  void Shape(std::u32string_view text, size_t start, bool right_to_left, std::span<ShapedCharacter> out);
  GlyphBitmap Rasterise(uint32_t picture, RasterStyle style);

 private:
  struct Handles;
  struct PlacedGlyph {
    uint32_t glyph;
    int32_t x, y;  // Font units.
    auto operator<=>(const PlacedGlyph&) const = default;
  };
  using Cluster = std::vector<PlacedGlyph>;

  explicit FontFace(std::unique_ptr<Handles> handles);
  uint32_t PictureOf(const Cluster& cluster);

  std::unique_ptr<Handles> handles_;
  uint32_t id_;
  std::vector<Cluster> clusters_;
  std::map<Cluster, uint32_t> cluster_pictures_;
};

}  // namespace Engine
