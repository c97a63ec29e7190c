// An invisible sprite that shows or hides the renderers that ask for it by their MaskInteraction. Inside a sorting
// group it acts on that group alone.
#pragma once

#include <memory>

#include "platform/render/sprite.h"
#include "platform/scene/component.h"

namespace Engine {

class DrawList;

class SpriteMask : public Component {
 public:
  std::shared_ptr<Engine::Sprite> Sprite;
  // Pixels with less alpha are no part of the mask.
  float AlphaCutoff = 0.2f;
  // Limits the mask to what is sorted after the back and not after the front.
  bool IsCustomRangeActive = false;
  int32_t BackSortingLayerID = 0;
  int32_t BackSortingOrder = 0;
  int32_t FrontSortingLayerID = 0;
  int32_t FrontSortingOrder = 0;

  // `layer_value` is that of SortingLayer::GetLayerValueFromID.
  bool Covers(int32_t layer_value, int32_t order) const;
  void DrawShape(DrawList& list) const;

 protected:
  void OnEnable() override;
  void OnDisable() override;
};

}  // namespace Engine
