/*
 * Registers the mask with the stage while enabled, tells which sorting places it covers, and adds
 * its sprite's quad to a draw list.
 */
#include "platform/render/sprite_mask.h"

#include <utility>

#include "platform/render/draw_list.h"
#include "platform/render/sorting_layer.h"
#include "platform/render/stage.h"
#include "platform/scene/transform.h"

namespace Engine {

void SpriteMask::OnEnable() { Stage::Get().Add(*this); }
void SpriteMask::OnDisable() { Stage::Get().Remove(*this); }

bool SpriteMask::Covers(int32_t layer_value, int32_t order) const {
  if (!IsCustomRangeActive) return true;
  // Pairs compare the layer first, then the order. From (0, 0) to (0, 5), orders 1 to 5 are
  // covered.
  const std::pair place(layer_value, order);
  return place > std::pair(SortingLayer::GetLayerValueFromID(BackSortingLayerID), BackSortingOrder) &&
         place <= std::pair(SortingLayer::GetLayerValueFromID(FrontSortingLayerID), FrontSortingOrder);
}

void SpriteMask::DrawShape(DrawList& list) const {
  if (!Sprite) return;
  list.AddQuad({.texture = Sprite->Texture().get()}, Sprite->Quad(), Sprite->OuterUV(), GetTransform().LocalToWorld(),
               Color32::White());
}

}  // namespace Engine
