// The geometry behind 2D colliders: convex pieces in world space, and how two of them overlap.
#pragma once

#include <optional>
#include <span>
#include <vector>

#include "platform/base/rect.h"

namespace Engine {

// A triangle or a parallelogram, wound either way; or, with one corner and a radius, a disc.
struct ConvexShape {
  std::array<Vector2, 4> points;
  uint32_t count = 0;
  float radius = 0;

  std::span<const Vector2> Corners() const { return std::span(points).first(count); }
  Bounds Box() const;
  // The edge counts as inside. A shape without area contains nothing.
  bool Contains(Vector2 point) const;
  // How far along the ray it enters, or 0 when it starts inside. `direction` has length 1, or 0 for a point.
  std::optional<float> Cast(Vector2 origin, Vector2 direction) const;
};

struct Penetration {
  // Moving the first shape by `normal * depth` parts the two.
  Vector2 normal;
  // Negative for a gap.
  float depth = 0;
  Vector2 point;
};

// Nothing when the shapes are more than `margin` apart; a negative one asks for an overlap of at least that depth.
std::optional<Penetration> Penetrate(const ConvexShape& a, const ConvexShape& b, float margin);

// Cuts a simple polygon, concave or not, into triangles.
std::vector<std::array<Vector2, 3>> Triangulate(std::vector<Vector2> outline);

}  // namespace Engine
