// How a sprite with a border covers a rectangle: the borders keep their size, and the middle stretches or repeats.
#pragma once

#include <algorithm>

#include "platform/render/sprite.h"

namespace Engine {

// A stretch of one axis with its texture coordinates.
struct SpriteSlice {
  float from, to, uv_from, uv_to;
  bool middle = false;
};

// Visits the first border, the middle (once, or as tiles) and the last border, leaving out what is empty. `axis` is 0
// for x and 1 for y. `pixels_per_unit` is sprite pixels for each unit of `area`.
template <class Visit>
void ForEachSlice(const Sprite& sprite, Rect area, int32_t axis, float pixels_per_unit, bool tiled, Visit visit) {
  // Beyond this, tiles are stretched: a tiny tile on a huge rectangle must not exhaust the memory.
  constexpr int32_t kMostTiles = 256;

  const Vector4 padding = sprite.Padding() / pixels_per_unit;
  const Vector4 border = Vector4::Max(sprite.Border() / pixels_per_unit, padding);
  const Vector4 outer = sprite.OuterUV(), inner = sprite.InnerUV();
  const int32_t low = axis, high = axis + 2;
  const float start = area.Min()[axis], end = area.Max()[axis], borders = border[low] + border[high];
  if (!(end > start)) return;
  // Borders that do not fit shrink together.
  const float fit = borders > end - start ? (end - start) / borders : 1;
  const float from = start + border[low] * fit, to = end - border[high] * fit;

  if (border[low] > padding[low]) visit(SpriteSlice{start + padding[low] * fit, from, outer[low], inner[low]});
  const float own = sprite.Rect().Size()[axis] / pixels_per_unit - borders;
  const bool tiles = tiled && own > 0;
  // Neighbours share their limits exactly, so that it shows where a picture goes on.
  if (!tiles && fit == 1 && to > from) visit(SpriteSlice{from, to, inner[low], inner[high], true});
  const float step = std::max(own, (to - from) / kMostTiles);
  float at = from;
  for (int32_t count = 1; tiles && fit == 1 && at < to; ++count) {
    const float end_of_tile = from + step * static_cast<float>(count);
    // No sliver is left over.
    const float next = to - end_of_tile > step * 1e-4f ? end_of_tile : to;
    visit(SpriteSlice{at, next, inner[low], Mathf::Lerp(inner[low], inner[high], (next - at) / step), true});
    at = next;
  }
  if (border[high] > padding[high]) visit(SpriteSlice{to, end - padding[high] * fit, inner[high], outer[high]});
}

}  // namespace Engine
