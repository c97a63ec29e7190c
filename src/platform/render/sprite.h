// A rectangle of a texture with a pivot, a scale and a border for nine-slicing. Sprites do not change once made.
//
// Borders and paddings are (left, bottom, right, top) in pixels; UV rectangles are (min u, min v, max u, max v).
#pragma once

#include <functional>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "platform/base/rect.h"
#include "platform/base/vector.h"
#include "platform/render/texture.h"

namespace Engine {

class Sprite : public Asset {
 public:
  static constexpr float kDefaultPixelsPerUnit = 100;

  // `texture_rect` holds the pixels that are stored, `padding` the transparent margin that was trimmed off them.
  // `pivot` is a fraction of the untrimmed size.
  Sprite(std::shared_ptr<Texture2D> texture, Engine::Rect texture_rect, Vector2 pivot = {0.5f, 0.5f},
         float pixels_per_unit = kDefaultPixelsPerUnit, Vector4 border = {}, Vector4 padding = {});

  const std::shared_ptr<Texture2D>& Texture() const { return texture_; }
  Engine::Rect TextureRect() const { return texture_rect_; }
  // With the padding: its size is the sprite's native size.
  Engine::Rect Rect() const;
  // In pixels from the lower left corner of Rect().
  Vector2 Pivot() const { return pivot_; }
  float PixelsPerUnit() const { return pixels_per_unit_; }
  Vector4 Border() const { return border_; }
  Vector4 Padding() const { return padding_; }
  Vector4 OuterUV() const { return outer_uv_; }
  // The part inside the border.
  Vector4 InnerUV() const;
  // Rect() in units, around the pivot.
  Engine::Bounds Bounds() const;
  // The stored pixels in units, around the pivot: (min x, min y, max x, max y).
  Vector4 Quad() const { return quad_; }

 private:
  std::shared_ptr<Texture2D> texture_;
  Engine::Rect texture_rect_;
  Vector2 pivot_;
  float pixels_per_unit_;
  Vector4 border_;
  Vector4 padding_;
  Vector4 outer_uv_;
  Vector4 quad_;
};

// Named sprites that share a texture, and so a draw call.
class SpriteAtlas : public Asset {
 public:
  // Under the sprite's name, which must be new.
  void Add(std::shared_ptr<Sprite> sprite);
  // Null when there is none.
  std::shared_ptr<Sprite> GetSprite(std::string_view name) const;
  // In the order they were added.
  const std::vector<std::shared_ptr<Sprite>>& GetSprites() const { return sprites_; }
  int32_t SpriteCount() const { return static_cast<int32_t>(sprites_.size()); }
  std::vector<std::shared_ptr<Asset>> SubAssets() const override { return {sprites_.begin(), sprites_.end()}; }

 private:
  std::vector<std::shared_ptr<Sprite>> sprites_;
  std::map<std::string, size_t, std::less<>> index_;
};

}  // namespace Engine
