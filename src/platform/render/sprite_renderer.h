// Draws a sprite in the world: as it is, or brought to a size by stretching or repeating what lies inside its border.
#pragma once

#include <optional>

#include "platform/render/renderer.h"
#include "platform/render/sprite.h"

namespace Engine {

enum class SpriteDrawMode { Simple, Sliced, Tiled };
LUMO_ENUM_NAMES(SpriteDrawMode, Simple, Sliced, Tiled)

class SpriteRenderer : public Renderer {
 public:
  std::shared_ptr<Engine::Sprite> Sprite;
  Engine::Color Color = Engine::Color::White();
  // Around the pivot.
  bool FlipX = false;
  bool FlipY = false;
  SpriteDrawMode DrawMode = SpriteDrawMode::Simple;
  // Unset, the sprite's own. A simple sprite is always drawn at that.
  std::optional<Vector2> CustomSize;

  // In local units.
  Vector2 Size() const;
  void SetSize(Vector2 size) { CustomSize = size; }
  Engine::Bounds LocalBounds() const override;

 private:
  Vector2 Flip() const { return {FlipX ? -1.0f : 1.0f, FlipY ? -1.0f : 1.0f}; }
  // Before flipping.
  Rect Area() const;
  void Draw(const View& view, DrawList& list) override;
};

}  // namespace Engine
