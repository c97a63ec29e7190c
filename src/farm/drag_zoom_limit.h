// The limits that the scripts keep the farm camera within: wider while the player drags than at rest.
#pragma once

#include "platform/base/rect.h"
#include "platform/scene/component.h"

namespace Match3::Mainland {

class DragZoomLimit : public Engine::Component {
 public:
  // A scale's x is its lower bound, its y the upper.
  Engine::Vector2 dragScale{0.1f, 2.1f};
  Engine::Rect dragLimit;
  Engine::Vector2 stayScale{0.2f, 2.0f};
  Engine::Rect stayLimit;
};

}  // namespace Match3::Mainland
