/*
 * Turns a sprite into quads placed around its pivot. A simple sprite is one quad, while the other
 * modes cross the slices of the y axis with those of the x axis, which makes up to nine quads when
 * sliced. Flipping multiplies local coordinates by -1, which mirrors them about the pivot.
 */
#include "platform/render/sprite_renderer.h"

#include "platform/render/sprite_slices.h"

namespace Engine {

Vector2 SpriteRenderer::Size() const {
  if (CustomSize && (DrawMode != SpriteDrawMode::Simple || !Sprite)) return *CustomSize;
  return Sprite ? Sprite->Bounds().Size().XY() : Vector2::One();
}

Rect SpriteRenderer::Area() const {
  // Places the lower left corner so that the pivot lands on the origin: a pivot at 32 of 64
  // pixels, at size 2, gives -1. Callers must have checked Sprite.
  const Vector2 size = Vector2::Max(Size(), {}), corner = -Sprite->Pivot() / Sprite->Rect().Size() * size;
  return {corner.x, corner.y, size.x, size.y};
}

Bounds SpriteRenderer::LocalBounds() const {
  if (!Sprite) return {};
  return Engine::Bounds::FromSize(ToVector3(Area().Center() * Flip()), ToVector3(Area().Size()));
}

void SpriteRenderer::Draw(const View&, DrawList& list) {
  if (!Sprite) return;
  const Paint paint = PaintFor(0, Sprite->Texture().get());
  const Matrix4 to_world = ToWorld();
  const Vector4 flip{Flip().x, Flip().y, Flip().x, Flip().y};
  const Color32 color = Color32::From(Color);
  if (DrawMode == SpriteDrawMode::Simple)
    return list.AddQuad(paint, Sprite->Quad() * flip, Sprite->OuterUV(), to_world, color);

  const bool tiled = DrawMode == SpriteDrawMode::Tiled;
  const Rect area = Area();
  ForEachSlice(*Sprite, area, 1, Sprite->PixelsPerUnit(), tiled, [&](SpriteSlice y) {
    ForEachSlice(*Sprite, area, 0, Sprite->PixelsPerUnit(), tiled, [&](SpriteSlice x) {
      list.AddQuad(paint, Vector4{x.from, y.from, x.to, y.to} * flip, {x.uv_from, y.uv_from, x.uv_to, y.uv_to},
                   to_world, color);
    });
  });
}

}  // namespace Engine
