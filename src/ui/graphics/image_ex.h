// An image with presets to pick by number. An index outside them picks the nearest; without any, nothing happens.
#pragma once

#include "platform/ui/graphics/image.h"
#include "ui/presets.h"

namespace LumoKit::UI {

class ImageEx : public Engine::Image {
 public:
  void SelectMaterial(int32_t index) {
    if (const auto* material = NearestPreset(materials, index)) SetMaterial(*material);
  }
  void SelectSprite(int32_t index) {
    if (const auto* sprite = NearestPreset(sprites, index)) SetSprite(*sprite);
  }
  void SelectColor(int32_t index) {
    if (const auto* color = NearestPreset(colors, index)) SetColor(*color);
  }
  void SelectPixelsPerUnitMultiplier(int32_t index) {
    if (const auto* multiplier = NearestPreset(pixelsPerUnitMultipliers, index))
      SetPixelsPerUnitMultiplier(*multiplier);
  }

  Engine::List<std::shared_ptr<Engine::Material>> materials;
  Engine::List<std::shared_ptr<Engine::Sprite>> sprites;
  Engine::List<Engine::Color> colors;
  Engine::List<float> pixelsPerUnitMultipliers;
};

}  // namespace LumoKit::UI
