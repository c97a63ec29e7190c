// Questions about the enabled 2D colliders, triggers included. A layer mask has one bit for each object layer.
#pragma once

#include <vector>

#include "platform/render/physics/collider_2d.h"

namespace Engine {

struct RaycastHit2D {
  // Null for a miss.
  Ref<Collider2D> Collider;
  Vector2 Point;
  float Distance = 0;
};

class Physics2D {
 public:
  static constexpr int32_t kAllLayers = -1;

  static Vector2 Gravity();
  static void SetGravity(Vector2 gravity);

  // The colliders that contain the point, lowest z first.
  static std::vector<Ref<Collider2D>> OverlapPointAll(Vector2 point, int32_t layer_mask = kAllLayers);
  static Ref<Collider2D> OverlapPoint(Vector2 point, int32_t layer_mask = kAllLayers);
  // Nearest first, then lowest z. A collider that contains the origin is hit at distance 0, also without a direction.
  static std::vector<RaycastHit2D> RaycastAll(Vector2 origin, Vector2 direction, float distance = Mathf::kInfinity,
                                              int32_t layer_mask = kAllLayers);
  static RaycastHit2D Raycast(Vector2 origin, Vector2 direction, float distance = Mathf::kInfinity,
                              int32_t layer_mask = kAllLayers);
};

}  // namespace Engine
