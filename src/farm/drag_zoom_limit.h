// Limits for the farm camera, while the player drags and at rest. They are for scripts: the host applies none.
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
