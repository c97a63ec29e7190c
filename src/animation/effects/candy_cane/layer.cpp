/*
 * Makes the layers of a candy cane and works out their texture lengths. DefaultSet builds the
 * usual stack through CreateDefaultLayer; ConfigureTextureLayer later gives one layer a picture,
 * and RepeatLengthIn reads the length it set.
 */
#include "animation/effects/candy_cane/layer.h"

namespace Match3::Effects::CandyCane {

using namespace Engine;

// Each call makes new layers, so ribbons do not share them. Order offsets rise from -3 to 3 while
// z falls from 0.03 to -0.03.
std::vector<std::shared_ptr<Layer>> Layer::DefaultSet() {
  const auto faded = [](std::shared_ptr<Layer> layer, float tint_alpha, float alpha) {
    layer->color.a = tint_alpha;
    layer->alpha = alpha;
    return layer;
  };
  const auto body = CreateDefaultLayer("Body", 1, true, 0, 0);
  body->useTextureAlpha = false;
  return {faded(CreateDefaultLayer("Outer Shadow", 1.16f, false, 0.03f, -3), 0.55f, 1), body,
          faded(CreateDefaultLayer("Spec", 1.01f, true, -0.01f, 1), 0.75f, 0),
          faded(CreateDefaultLayer("Inner Shadow", 1.02f, false, -0.02f, 2), 0.8f, 0),
          faded(CreateDefaultLayer("Highlight", 1, false, -0.03f, 3), 1, 0)};
}

std::shared_ptr<Layer> Layer::CreateDefaultLayer(std::string name, float width_multiplier, bool flow, float z_offset,
                                                 int32_t order_offset) {
  return std::make_shared<Layer>(Layer{.name = std::move(name),
                                       .widthMultiplier = width_multiplier,
                                       .flow = flow,
                                       .zOffset = z_offset,
                                       .sortingOrderOffset = order_offset});
}

// Tint, width, offsets and flow stay as they were.
void Layer::ConfigureTextureLayer(std::shared_ptr<Texture2D> picture, float length_in_units, float opacity,
                                  bool use_texture_alpha) {
  texture = std::move(picture);
  proceduralStripe = false;
  texturePhaseOffset = textureCrossMin = 0;
  textureCrossMax = 1;
  useTextureAlpha = use_texture_alpha;
  useTextureLengthInUnits = true;
  textureLengthInUnits = Mathf::Max(length_in_units, 0.01f);
  alpha = Mathf::Clamp01(opacity);
}

float Layer::RepeatLengthIn(float ribbon_width) const {
  return useTextureLengthInUnits ? Mathf::Max(textureLengthInUnits, 0.01f)
                                 : WidthIn(ribbon_width) * Mathf::Max(textureLengthInWidths, 0.05f);
}

}  // namespace Match3::Effects::CandyCane
