// Gives the graphic on its object one of its own presets. An index outside them is an error line; a missing graphic of
// the kind is nothing.
#pragma once

#include "platform/base/list.h"
#include "platform/render/material.h"
#include "platform/render/sprite.h"
#include "platform/scene/component.h"

namespace LumoKit::UI {

class GraphicReplacer : public Engine::Component {
 public:
  void SetImageMaterial(int32_t index);
  void SetImageSprite(int32_t index);
  void SetImageColor(int32_t index);
  void SetTextColor(int32_t index);
  void SetTextMaterial(int32_t index);
  // Of a TextEx; it shows at the text's next rebuild.
  void SetTextUnderlayColor(int32_t index);
  void SetSkeletonMaterial(int32_t index);

  Engine::List<std::shared_ptr<Engine::Material>> materials;
  Engine::List<std::shared_ptr<Engine::Sprite>> sprites;
  Engine::List<Engine::Color> colors;
};

}  // namespace LumoKit::UI
