// What a graphic hands over for drawing: one or more meshes, each with its material and texture, under one tint.
#pragma once

#include <memory>
#include <optional>
#include <vector>

#include "platform/render/material.h"
#include "platform/ui/graphics/mesh_builder.h"

namespace Engine {

class DrawList;
struct Matrix4;

class CanvasRenderer {
 public:
  struct Layer {
    MeshBuilder mesh;
    std::shared_ptr<Material> material;
    std::shared_ptr<Texture> texture;
  };

  // Drawn in order. There is always at least one.
  int32_t LayerCount() const { return static_cast<int32_t>(layers_.size()); }
  void SetLayerCount(int32_t count);
  // For changing it at once: do not keep the reference.
  Layer& GetLayer(int32_t index = 0);
  // Round all the meshes, which may reach beyond the graphic's rectangle.
  Rect Bounds();

  // Shaders read it as _AlphaTex.
  void SetAlphaTexture(std::shared_ptr<Texture> texture);

  void Draw(DrawList& list, const Matrix4& to_world, float alpha) const;

  // Multiplies the vertex colours; changing it rebuilds nothing.
  Color Tint = Color::White();
  // Moves the mesh onto whole screen pixels, which keeps text sharp.
  bool SnapToPixels = false;

 private:
  std::vector<Layer> layers_{1};
  MaterialPropertyBlock overrides_;
  std::optional<Rect> bounds_;
};

}  // namespace Engine
