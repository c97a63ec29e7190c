#include "platform/render/fonts/glyph_atlas.h"

#include <algorithm>
#include <bit>
#include <cmath>

#include "platform/scene/world.h"

namespace Engine {
namespace {

constexpr int32_t kFirstSide = 512;
constexpr int32_t kLargestSide = 4096;
constexpr int32_t kSolidSide = 3;
// A clear border inside each quad keeps edges smooth when text is scaled or turned.
constexpr int32_t kMargin = 1;
// Above this size, a glyph that is half a pixel off does not show.
constexpr float kLargestPhasedGlyph = 24;
// Longer than a second, since a text may count down.
constexpr int32_t kSettledToRest = 200;

}  // namespace

size_t GlyphAtlas::KeyHash::operator()(const Key& key) const {
  const uint32_t style = key.style.pixel_size << 4 | key.style.phase << 2 | key.style.embolden << 1 | key.style.slant;
  return (key.face * 7919 + style) * 65599 + key.picture;
}

GlyphAtlas::GlyphAtlas() : texture_(std::make_shared<Texture2D>(1, 1, TextureFormat::Alpha8)) { Reset(kFirstSide); }

GlyphAtlas& GlyphAtlas::Shared() { return World::Get<GlyphAtlas>(); }

void GlyphAtlas::Reset(int32_t side) {
  texture_->Reinitialize(side, side);
  entries_.clear();
  shelves_.clear();
  // The block's neighbours must not touch it either.
  const PixelRect corner = *Allocate(kSolidSide + kMargin, kSolidSide + kMargin);
  texture_->Write({corner.x, corner.y, kSolidSide, kSolidSide}, std::vector<uint8_t>(kSolidSide * kSolidSide, 255));
}

void GlyphAtlas::Settle() {
  refilling_ = false;
  // What comes after a page that had no room is sharp again. The page itself may be rebuilt all the time, and stays.
  if (++settled_ == kSettledToRest) largest_glyph_ = kLargestGlyph;
}

std::optional<PixelRect> GlyphAtlas::Allocate(int32_t width, int32_t height) {
  const int32_t side = texture_->Width();
  const int32_t shelf_height = (height + 3) / 4 * 4;
  auto shelf = std::ranges::find_if(
      shelves_, [&](const Shelf& each) { return each.height == shelf_height && each.used + width <= side; });
  if (shelf == shelves_.end()) {
    const int32_t top = shelves_.empty() ? 0 : shelves_.back().y + shelves_.back().height;
    if (top + shelf_height > side || width > side) return std::nullopt;
    shelf = shelves_.insert(shelves_.end(), {top, shelf_height});
  }
  shelf->used += width;
  return PixelRect{shelf->used - width, shelf->y, width, height};
}

GlyphAtlas::Entry GlyphAtlas::Add(const GlyphBitmap& bitmap) {
  if (bitmap.coverage.empty()) return {};
  const auto allocate = [&] { return Allocate(bitmap.width + 2 * kMargin, bitmap.height + 2 * kMargin); };
  std::optional<PixelRect> area = allocate();
  if (!area) {
    // Not even the largest texture holds the text that is in use.
    if (refilling_ && texture_->Width() == kLargestSide) largest_glyph_ /= 2;
    const auto needed = static_cast<int32_t>(std::bit_ceil(static_cast<uint32_t>(bitmap.width + 2 * kMargin)));
    Reset(std::min(std::max(texture_->Width() * (refilling_ ? 2 : 1), needed), kLargestSide));
    refilling_ = true;
    ++generation_;
    area = allocate();
  }
  if (!area) return {};
  texture_->Write({area->x + kMargin, area->y + kMargin, bitmap.width, bitmap.height}, bitmap.coverage);
  return {*area, bitmap.left - kMargin, bitmap.bottom - kMargin};
}

GlyphQuad GlyphAtlas::Place(const PlacedCharacter& character, float pixel_scale) {
  const Vector2 pen = character.pen;
  const GlyphQuad nothing{{pen.x, pen.y, pen.x, pen.y}};
  const float pixels = character.size * pixel_scale;
  if (!character.shown || character.shape.picture == ShapedCharacter::kNoPicture || !(pixels >= 0.5f)) return nothing;

  const float stretch = std::max(pixels / largest_glyph_, 1.0f);
  if (stretch > 1) settled_ = 0;
  RasterStyle style{.pixel_size = static_cast<uint16_t>(std::lround(pixels / stretch)),
                    .embolden = character.source.embolden,
                    .slant = character.slant};
  const float phases = pixels <= kLargestPhasedGlyph ? RasterStyle::kPhases : 1;
  const float exact_x = std::round((pen.x * pixel_scale + character.shape.offset_x * pixels) * phases) / phases;
  const float x = std::floor(exact_x);
  const float y = std::round(pen.y * pixel_scale) + std::round(character.shape.offset_y * pixels);
  if (!std::isfinite(x + y)) return nothing;
  style.phase = static_cast<uint8_t>((exact_x - x) * phases);

  FontFace& face = *character.source.face;
  const Key key{face.Id(), character.shape.picture, style};
  auto found = entries_.find(key);
  if (found == entries_.end()) found = entries_.emplace(key, Add(face.Rasterise(key.picture, style))).first;
  const auto& [area, left, bottom] = found->second;
  if (area.IsEmpty()) return nothing;

  const auto at = [&](float origin, int32_t offset) { return (origin + offset * stretch) / pixel_scale; };
  const float texel = 1.0f / texture_->Width();
  return {{at(x, left), at(y, bottom), at(x, left + area.width), at(y, bottom + area.height)},
          {area.x * texel, area.y * texel, (area.x + area.width) * texel, (area.y + area.height) * texel}};
}

GlyphQuad GlyphAtlas::Solid(Vector4 corners) const {
  const float texel = 1.0f / texture_->Width();
  const float middle = kSolidSide * texel / 2;
  // The texture has to go on from the bottom to the top: an outline finds the edges by it.
  return {corners, {middle, texel, middle, (kSolidSide - 1) * texel}};
}

}  // namespace Engine
