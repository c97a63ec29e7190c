/*
 * Keeps the layers of a graphic, caches the bounds of their meshes and adds each layer that has
 * triangles to a draw list.
 */
#include "platform/ui/graphics/canvas_renderer.h"

#include <algorithm>

#include "platform/render/draw_list.h"

namespace Engine {

void CanvasRenderer::SetLayerCount(int32_t count) { layers_.resize(std::max(count, 1)); }

CanvasRenderer::Layer& CanvasRenderer::GetLayer(int32_t index) {
  // The caller may change the mesh through the reference, so the cached bounds are dropped
  // beforehand.
  bounds_.reset();
  return At(layers_, index);
}

Rect CanvasRenderer::Bounds() {
  if (bounds_) return *bounds_;
  Vector2 min = Vector2::One() * Mathf::kInfinity;
  Vector2 max = -min;
  for (const Layer& layer : layers_) {
    for (const Vertex& vertex : layer.mesh.Vertices()) {
      min = Vector2::Min(min, vertex.position.XY());
      max = Vector2::Max(max, vertex.position.XY());
    }
  }
  // Without any vertex, min is still infinite and above max, which gives an empty rectangle.
  return bounds_.emplace(min.x <= max.x ? Rect::FromMinMax(min, max) : Rect{});
}

void CanvasRenderer::SetAlphaTexture(std::shared_ptr<Texture> texture) {
  // Without overrides the graphic can share a draw call again.
  overrides_.Clear();
  if (texture) overrides_.SetTexture("_AlphaTex", std::move(texture));
}

void CanvasRenderer::Draw(DrawList& list, const Matrix4& to_world, float alpha) const {
  for (const Layer& layer : layers_) {
    if (layer.mesh.Triangles().empty()) continue;
    const Paint paint{layer.material.get(), layer.texture.get(), overrides_.IsEmpty() ? nullptr : &overrides_};
    // Both alphas multiply: a tint of 0.5 under an alpha of 0.5 draws at 0.25.
    list.Add(paint, layer.mesh.Vertices(), layer.mesh.Triangles(), to_world, Tint.WithAlpha(Tint.a * alpha));
  }
}

}  // namespace Engine
