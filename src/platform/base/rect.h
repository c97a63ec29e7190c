// Boxes whose sides follow the axes, in two and in three dimensions.
#pragma once

#include "platform/base/vector.h"

namespace Engine {

// (x, y) is the corner with the lowest coordinates.
struct Rect {
  float x = 0, y = 0, width = 0, height = 0;

  static constexpr Rect FromMinMax(Vector2 min, Vector2 max) { return {min.x, min.y, max.x - min.x, max.y - min.y}; }

  constexpr float XMin() const { return x; }
  constexpr float YMin() const { return y; }
  constexpr float XMax() const { return x + width; }
  constexpr float YMax() const { return y + height; }
  constexpr Vector2 Min() const { return {x, y}; }
  constexpr Vector2 Max() const { return {XMax(), YMax()}; }
  constexpr Vector2 Size() const { return {width, height}; }
  constexpr Vector2 Center() const { return Min() + Size() / 2; }

  // The lower edges are inside and the upper ones outside.
  constexpr bool Contains(Vector2 p) const { return p.x >= x && p.x < XMax() && p.y >= y && p.y < YMax(); }
  constexpr bool Overlaps(Rect r) const { return r.XMax() > x && r.x < XMax() && r.YMax() > y && r.y < YMax(); }
  // Has no area when the two do not overlap.
  constexpr Rect Intersection(Rect other) const {
    const Vector2 min = Vector2::Max(Min(), other.Min());
    return FromMinMax(min, Vector2::Max(min, Vector2::Min(Max(), other.Max())));
  }
  std::string ToString(std::string_view format = "F2") const;

  constexpr bool operator==(const Rect&) const = default;
};

// Its faces count as inside.
struct Bounds {
  Vector3 center;
  Vector3 extents;  // Half the size.

  static constexpr Bounds FromSize(Vector3 center, Vector3 size) { return {center, size / 2}; }
  static constexpr Bounds FromMinMax(Vector3 min, Vector3 max) { return {(min + max) / 2, (max - min) / 2}; }

  constexpr Vector3 Min() const { return center - extents; }
  constexpr Vector3 Max() const { return center + extents; }
  constexpr Vector3 Size() const { return extents * 2; }

  constexpr Vector3 ClosestPoint(Vector3 point) const { return Vector3::Min(Vector3::Max(point, Min()), Max()); }
  constexpr bool Contains(Vector3 point) const { return ClosestPoint(point) == point; }
  constexpr bool Intersects(Bounds other) const {
    return Bounds{center, extents + other.extents}.Contains(other.center);
  }
  constexpr void Encapsulate(Vector3 point) {
    *this = FromMinMax(Vector3::Min(Min(), point), Vector3::Max(Max(), point));
  }
  constexpr void Encapsulate(Bounds other) {
    *this = FromMinMax(Vector3::Min(Min(), other.Min()), Vector3::Max(Max(), other.Max()));
  }
  std::string ToString(std::string_view format = "F2") const;

  constexpr bool operator==(const Bounds&) const = default;
};

}  // namespace Engine
