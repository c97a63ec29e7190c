#include "platform/render/sprite_renderer.h"

#include <algorithm>

namespace Engine {
namespace {

// Along one axis; further copies are stretched instead.
constexpr int32_t kMaxRepeats = 256;

// A stretch of one axis with its texture coordinates.
struct Span {
  float from, to, uv_from, uv_to;
};

// Calls `visit` for the two borders and for each piece of the middle. `axis` is 0 for x and 1 for y.
template <class Visit>
void ForEachSpan(const Sprite& sprite, Rect area, int32_t axis, bool tiled, Visit visit) {
  const Vector4 padding = sprite.Padding() / sprite.PixelsPerUnit();
  const Vector4 border = Vector4::Max(sprite.Border() / sprite.PixelsPerUnit(), padding);
  const Vector4 outer = sprite.OuterUV(), inner = sprite.InnerUV();
  const int32_t low = axis, high = axis + 2;
  const float start = area.Min()[axis], end = area.Max()[axis], borders = border[low] + border[high];
  // Borders that do not fit shrink together.
  const float fit = borders > end - start ? (end - start) / borders : 1;
  const float from = start + border[low] * fit, to = end - border[high] * fit;

  if (border[low] > padding[low]) visit(Span{start + padding[low] * fit, from, outer[low], inner[low]});
  const float own = sprite.Bounds().Size()[axis] - borders;
  const float step = tiled && own > 0 ? std::max(own, (to - from) / kMaxRepeats) : to - from;
  for (int32_t i = 0; i < kMaxRepeats; ++i) {
    const float at = from + step * static_cast<float>(i), length = std::min(step, to - at);
    if (!(length > step * 1e-4f)) break;
    visit(Span{at, at + length, inner[low], Mathf::Lerp(inner[low], inner[high], length / step)});
  }
  if (border[high] > padding[high]) visit(Span{to, end - padding[high] * fit, inner[high], outer[high]});
}

}  // namespace

Vector2 SpriteRenderer::Size() const {
  if (CustomSize && (DrawMode != SpriteDrawMode::Simple || !Sprite)) return *CustomSize;
  return Sprite ? Sprite->Bounds().Size().XY() : Vector2::One();
}

Rect SpriteRenderer::Area() const {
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
  ForEachSpan(*Sprite, area, 1, tiled, [&](Span y) {
    ForEachSpan(*Sprite, area, 0, tiled, [&](Span x) {
      list.AddQuad(paint, Vector4{x.from, y.from, x.to, y.to} * flip, {x.uv_from, y.uv_from, x.uv_to, y.uv_to},
                   to_world, color);
    });
  });
}

}  // namespace Engine
