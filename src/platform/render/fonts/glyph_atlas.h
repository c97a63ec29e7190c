// The one texture that holds the glyphs of every font and size, so that any two texts can share a draw call.
//
// Glyphs are rasterised when first placed. When the texture is full it is emptied and Generation() changes: every quad
// handed out before is then stale and must be placed again. It grows if it fills up once more before Settle(),
// or for a glyph that is wider than it.
#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <unordered_map>
#include <vector>

#include "platform/render/fonts/text_layout.h"
#include "platform/render/texture.h"

namespace Engine {

// Both are (min x, min y, max x, max y).
struct GlyphQuad {
  bool IsEmpty() const { return corners.x == corners.z; }

  Vector4 corners;
  Vector4 uv;
};

class GlyphAtlas {
 public:
  GlyphAtlas();
  static GlyphAtlas& Shared();

  const std::shared_ptr<Texture2D>& Texture() const { return texture_; }
  uint32_t Generation() const { return generation_; }
  // Says that all the text now in use has been placed.
  void Settle();

  // `pixel_scale` is screen pixels per layout unit: the quad lies on that grid. A character with nothing to draw gets
  // an empty quad at its pen.
  GlyphQuad Place(const PlacedCharacter& character, float pixel_scale);
  // A filled rectangle, for underlines.
  GlyphQuad Solid(Vector4 corners) const;

 private:
  struct Key {
    uint32_t face;
    uint32_t picture;
    RasterStyle style;
    bool operator==(const Key&) const = default;
  };
  struct KeyHash {
    size_t operator()(const Key& key) const;
  };
  struct Entry {
    PixelRect area;
    int32_t left = 0;
    int32_t bottom = 0;
  };
  struct Shelf {
    int32_t y;
    int32_t height;
    int32_t used = 0;
  };

  // In pixels. Larger ones are stretched, and smaller ones too while the texture has no room for them.
  static constexpr float kLargestGlyph = 192;

  Entry Add(const GlyphBitmap& bitmap);
  std::optional<PixelRect> Allocate(int32_t width, int32_t height);
  void Reset(int32_t side);

  std::shared_ptr<Texture2D> texture_;
  std::unordered_map<Key, Entry, KeyHash> entries_;
  std::vector<Shelf> shelves_;
  uint32_t generation_ = 0;
  float largest_glyph_ = kLargestGlyph;
  int32_t settled_ = 0;  // How often since the last glyph that was stretched.
  bool refilling_ = false;
};

}  // namespace Engine
