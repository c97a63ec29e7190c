// The kit's mesh effects. Each rewrites the mesh of the graphic on its object whenever that is rebuilt.
#pragma once

#include <vector>

#include "platform/ui/graphics/image.h"
#include "platform/ui/graphics/mesh_effect.h"

namespace LumoKit::UI {

// Replaces the vertex colours with a gradient over the mesh's bounds. A mesh without width takes the left colours, and
// one without height the top ones.
class GradientImageEffect : public Engine::MeshEffect {
 public:
  void ModifyMesh(Engine::MeshBuilder& mesh) override;

  Engine::Color leftTop = Engine::Color::Red();
  Engine::Color rightTop = Engine::Color::Green();
  Engine::Color leftBottom = Engine::Color::Blue();
  Engine::Color rightBottom = Engine::Color::White();
};

// Covers an image's rectangle with copies of its sprite, one unit a pixel, on a grid round the pivot. The outermost
// reach over the edge: put it in a mask.
class RepeatedShadingEffect : public Engine::MeshEffect {
 public:
  static constexpr size_t kMostCopies = 1 << 16;

  // Keeps the image's own mesh when the grid has no points.
  void ModifyMesh(Engine::MeshBuilder& mesh) override;
  // Appends the centres, column by column from the lower left; none when a step is not positive, or for too many.
  void GeneratePoints(std::vector<Engine::Vector2>& points, Engine::Vector2 sprite_size,
                      Engine::Vector2 rect_size) const;

  Engine::Vector2 space;  // Between the copies.
  float oddOffset = 0;    // How much lower every second column starts.
  // Of each copy about its centre; the grid stays.
  float angle = 0;
  float scale = 1;

 private:
  std::vector<Engine::Vector2> points_;
};

namespace Effect {

// Writes into the second UV channel where each vertex lies in the image's sprite, from 0 to 1 even in an atlas, for a
// material such as "UI/LightSweep". It does so when disabled too.
class LightSweep : public Engine::MeshEffect {
 public:
  void ModifyMesh(Engine::MeshBuilder& mesh) override;

  Engine::Ref<Engine::Image> _image;  // By default that of its object.
};

}  // namespace Effect
}  // namespace LumoKit::UI
