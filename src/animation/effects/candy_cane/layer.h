// One of the stacked meshes of a candy cane. A change shows at the ribbon's next rebuild or material update.
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "platform/render/mesh_renderer.h"

namespace Match3::Effects::CandyCane {

struct Layer {
  // Bottom first: a shadow, the body, and three invisible ones for a designer's textures.
  static std::vector<std::shared_ptr<Layer>> DefaultSet();
  static std::shared_ptr<Layer> CreateDefaultLayer(std::string name, float width_multiplier, bool flow, float z_offset,
                                                   int32_t order_offset);

  // Shows the whole texture, unshifted and without stripes.
  void ConfigureTextureLayer(std::shared_ptr<Engine::Texture2D> picture, float length_in_units, float opacity,
                             bool use_texture_alpha);
  float WidthIn(float ribbon_width) const { return ribbon_width * Engine::Mathf::Max(widthMultiplier, 0.01f); }
  // Of one repeat of the texture.
  float RepeatLengthIn(float ribbon_width) const;

  std::string name;
  std::shared_ptr<Engine::Texture2D> texture;  // Its width lies across the ribbon.
  Engine::Color color = Engine::Color::White();
  float alpha = 1;
  float widthMultiplier = 1;
  float textureLengthInWidths = 1;
  bool useTextureLengthInUnits = true;
  float textureLengthInUnits = 1.4f;
  float texturePhaseOffset = 0;
  float textureCrossMin = 0;
  float textureCrossMax = 1;
  bool useTextureAlpha = true;
  bool proceduralStripe = false;
  bool flow = true;  // During a collect.
  float flowSpeed = 0.75f;
  float zOffset = 0;
  Engine::Vector2 planarOffset;
  float edgeFeather = 0;
  bool ignoreCapMask = false;
  std::shared_ptr<Engine::Texture2D> capRimTexture;
  int32_t sortingOrderOffset = 0;

  // What the ribbon makes of it at run time.
  Engine::Ref<Engine::MeshFilter> meshFilter;
  Engine::Ref<Engine::MeshRenderer> meshRenderer;
  std::shared_ptr<Engine::Mesh> mesh;
  std::shared_ptr<Engine::Material> material;
  float flowOffset = 0;
  float pathLength = 1;
};

}  // namespace Match3::Effects::CandyCane
