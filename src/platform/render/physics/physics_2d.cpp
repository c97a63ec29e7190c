/*
 * Answers ray and point queries by casting at the shapes of every collider that Simulation2D
 * lists. All queries end in RaycastAll: Raycast takes its first hit, and the point queries are
 * casts without direction or distance. Gravity is kept in the simulation, not here.
 */
#include "platform/render/physics/physics_2d.h"

#include <algorithm>

#include "platform/render/physics/rigidbody_2d.h"
#include "platform/render/physics/simulation.h"
#include "platform/scene/scene_object.h"
#include "platform/scene/transform.h"

namespace Engine {

Vector2 Physics2D::Gravity() { return Simulation2D::Get().gravity; }
void Physics2D::SetGravity(Vector2 gravity) { Simulation2D::Get().gravity = gravity; }

std::vector<RaycastHit2D> Physics2D::RaycastAll(Vector2 origin, Vector2 direction, float distance, int32_t layer_mask) {
  direction = direction.Normalized();
  std::vector<RaycastHit2D> hits;
  for (Collider2D* collider : Simulation2D::Get().Colliders()) {
    // The shift brings the bit of the object's layer to the lowest place: a mask of 5 lets layers
    // 0 and 2 through.
    if ((static_cast<uint32_t>(layer_mask) >> collider->GetObject().Layer() & 1) == 0) continue;
    std::optional<float> nearest;
    for (const ConvexShape& shape : collider->WorldShapes()) {
      const std::optional<float> entry = shape.Cast(origin, direction);
      // The first entry has to lie within the distance, later ones must be no farther than the
      // best so far. With a distance of 5, entries at 7, 4 and 4.5 leave 4.
      if (entry && *entry <= nearest.value_or(distance)) nearest = entry;
    }
    if (!nearest) continue;
    if (const Ref<Rigidbody2D> body = collider->AttachedRigidbody(); body && !body->Simulated) continue;
    hits.push_back({collider, origin + direction * *nearest, *nearest});
  }
  // Pairs compare by distance and then by z; the stable sort keeps full ties in the simulation's
  // order.
  std::ranges::stable_sort(hits, {}, [](const RaycastHit2D& hit) {
    return std::pair(hit.Distance, hit.Collider->GetTransform().Position().z);
  });
  return hits;
}

RaycastHit2D Physics2D::Raycast(Vector2 origin, Vector2 direction, float distance, int32_t layer_mask) {
  const std::vector<RaycastHit2D> hits = RaycastAll(origin, direction, distance, layer_mask);
  return hits.empty() ? RaycastHit2D{} : hits[0];
}

std::vector<Ref<Collider2D>> Physics2D::OverlapPointAll(Vector2 point, int32_t layer_mask) {
  std::vector<Ref<Collider2D>> colliders;
  // Every hit of such a cast has distance 0, so z alone decides the order.
  for (const RaycastHit2D& hit : RaycastAll(point, {}, 0, layer_mask)) colliders.push_back(hit.Collider);
  return colliders;
}

Ref<Collider2D> Physics2D::OverlapPoint(Vector2 point, int32_t layer_mask) {
  return Raycast(point, {}, 0, layer_mask).Collider;
}

}  // namespace Engine
