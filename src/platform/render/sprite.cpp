/*
 * Works out a sprite's geometry from its place in the texture, its trimmed margin and its pivot.
 * The constructor checks the input and computes the pivot, outer UVs and quad once, while Rect,
 * InnerUV and Bounds derive their results on each call. SpriteAtlas finds its sprites by name
 * through an index into the list.
 */
#include "platform/render/sprite.h"

#include "platform/base/errors.h"
#include "platform/base/format.h"

namespace Engine {

Sprite::Sprite(std::shared_ptr<Texture2D> texture, Engine::Rect texture_rect, Vector2 pivot, float pixels_per_unit,
               Vector4 border, Vector4 padding)
    : texture_(std::move(texture)),
      texture_rect_(texture_rect),
      pixels_per_unit_(pixels_per_unit),
      border_(border),
      padding_(padding) {
  // Tests the member, because the parameter has been moved from.
  if (!texture_) throw ArgumentError("A sprite needs a texture");
  // Written as a negation so that NaN is refused too, as in the test of the area below.
  if (!(pixels_per_unit > 0)) throw ArgumentError("A sprite's pixels per unit must be above 0");
  const auto width = static_cast<float>(texture_->Width()), height = static_cast<float>(texture_->Height());
  const Engine::Rect& area = texture_rect_;
  if (!(area.x >= 0 && area.y >= 0 && area.width > 0 && area.height > 0 && area.x + area.width <= width &&
        area.y + area.height <= height)) {
    throw ArgumentError(Format("The sprite ({0}, {1}, {2}, {3}) does not lie in its texture of {4}x{5}", area.x, area.y,
                               area.width, area.height, width, height));
  }
  const Engine::Rect whole = Rect();
  // For 40x20 stored pixels with 10 trimmed off the left, the whole is 50x20 and a centred pivot
  // lies at (25, 10).
  pivot_ = {pivot.x * whole.width, pivot.y * whole.height};
  outer_uv_ = {area.x / width, area.y / height, (area.x + area.width) / width, (area.y + area.height) / height};
  const Vector2 corner{padding.x - pivot_.x, padding.y - pivot_.y};
  // In that example the corner is (-15, -10), so at 100 pixels per unit the quad is (-0.15, -0.1,
  // 0.25, 0.1).
  quad_ = Vector4{corner.x, corner.y, corner.x + area.width, corner.y + area.height} / pixels_per_unit;
}

Rect Sprite::Rect() const {
  return {texture_rect_.x - padding_.x, texture_rect_.y - padding_.y, texture_rect_.width + padding_.x + padding_.z,
          texture_rect_.height + padding_.y + padding_.w};
}

Vector4 Sprite::InnerUV() const {
  const auto width = static_cast<float>(texture_->Width()), height = static_cast<float>(texture_->Height());
  // The border is measured from the untrimmed edge, so the padding may have taken some or all of it.
  const auto stored = [](float border, float padding) { return border > padding ? border - padding : 0; };
  return {outer_uv_.x + stored(border_.x, padding_.x) / width, outer_uv_.y + stored(border_.y, padding_.y) / height,
          outer_uv_.z - stored(border_.z, padding_.z) / width, outer_uv_.w - stored(border_.w, padding_.w) / height};
}

Bounds Sprite::Bounds() const {
  const Engine::Rect whole = Rect();
  const Vector3 size{whole.width, whole.height, 0};
  return Engine::Bounds::FromSize((size / 2 - ToVector3(pivot_)) / pixels_per_unit_, size / pixels_per_unit_);
}

void SpriteAtlas::Add(std::shared_ptr<Sprite> sprite) {
  // Indexed before it is appended, so the size is the new sprite's position and a duplicate
  // changes nothing. The key is a copy: renaming a sprite later does not change how it is found.
  if (!index_.emplace(sprite->Name(), sprites_.size()).second) {
    throw ArgumentError(Format("The atlas already has a sprite named '{0}'", sprite->Name()));
  }
  sprites_.push_back(std::move(sprite));
}

std::shared_ptr<Sprite> SpriteAtlas::GetSprite(std::string_view name) const {
  const auto found = index_.find(name);
  return found == index_.end() ? nullptr : sprites_[found->second];
}

}  // namespace Engine
