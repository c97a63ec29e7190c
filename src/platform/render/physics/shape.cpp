/*
 * Does the geometry for 2D colliders: casting rays at convex shapes, measuring how deep two of
 * them overlap, and cutting outlines into triangles. Overlap tests rest on Project, which gives a
 * shape's shadow on an axis; casts and triangulation rest on the sign of cross products. Contains
 * is a cast without direction, and IsEar uses it in turn to look for points inside a corner.
 */
#include "platform/render/physics/shape.h"

#include <algorithm>
#include <cmath>

namespace Engine {
namespace {

struct Interval {
  // Starts inside out, so the first corner projected replaces both ends.
  float min = Mathf::kInfinity;
  float max = -Mathf::kInfinity;
};

Interval Project(const ConvexShape& shape, Vector2 axis) {
  Interval interval;
  for (Vector2 corner : shape.Corners()) {
    // The axis must have length 1, or the radius would be on another scale than the dot product.
    interval.min = std::min(interval.min, Vector2::Dot(corner, axis) - shape.radius);
    interval.max = std::max(interval.max, Vector2::Dot(corner, axis) + shape.radius);
  }
  return interval;
}

// Twice the area; positive when the outline runs anticlockwise.
float SignedArea(std::span<const Vector2> outline) {
  // Adds up a fan of triangles from the first corner; in a concave outline the surplus parts
  // cancel. A unit square gives 1 + 1 = 2, and fewer than three corners give 0.
  float area = 0;
  for (size_t i = 2; i < outline.size(); ++i)
    area += Vector2::Cross(outline[i - 1] - outline[0], outline[i] - outline[0]);
  return area;
}

Vector2 EdgeOf(const ConvexShape& shape, size_t index) {
  return shape.points[(index + 1) % shape.count] - shape.points[index];
}

std::optional<float> CastAtDisc(Vector2 from_center, Vector2 direction, float radius) {
  if (!(radius > 0)) return std::nullopt;
  const float outside = from_center.SqrMagnitude() - radius * radius;
  if (outside <= 0) return 0;
  const float ahead = -Vector2::Dot(from_center, direction);
  if (!(ahead > 0) || ahead * ahead < outside) return std::nullopt;
  // From (-5, 0) towards (1, 0) at a radius of 3, outside is 25 - 9 = 16 and ahead is 5, so the
  // ray enters at 5 - 3 = 2.
  return ahead - std::sqrt(ahead * ahead - outside);
}

// The middle of where the shapes meet: along the normal between their faces, across it in the stretch they share.
Vector2 MeetingPoint(const ConvexShape& a, const ConvexShape& b, Vector2 normal) {
  const auto face = [across = Vector2{-normal.y, normal.x}](const ConvexShape& shape, Vector2 outward) {
    const float farthest = Project(shape, outward).max - shape.radius;
    ConvexShape corners;
    for (Vector2 corner : shape.Corners()) {
      // The tolerance keeps both ends of an edge that is almost square to the normal, so the face
      // is an edge and not one arbitrary corner.
      if (Vector2::Dot(corner, outward) >= farthest - 1e-3f) corners.points[corners.count++] = corner;
    }
    return Project(corners, across);
  };
  const Interval first = face(a, -normal), second = face(b, normal);
  const float across = (std::max(first.min, second.min) + std::min(first.max, second.max)) / 2;
  const float along = (Project(a, normal).min + Project(b, normal).max) / 2;
  return normal * along + Vector2{-normal.y, normal.x} * across;
}

bool IsEar(std::span<const Vector2> outline, const std::array<Vector2, 3>& corner) {
  // A flat corner passes, which lets Triangulate remove it. Points equal to one of the corners are
  // left out below, since the edge counts as inside.
  if (SignedArea(corner) < 0) return false;
  const ConvexShape triangle{{corner[0], corner[1], corner[2]}, 3};
  return std::ranges::none_of(
      outline, [&](Vector2 point) { return std::ranges::count(corner, point) == 0 && triangle.Contains(point); });
}

}  // namespace

Bounds ConvexShape::Box() const {
  const Interval x = Project(*this, Vector2::Right()), y = Project(*this, Vector2::Up());
  return Bounds::FromMinMax({x.min, y.min, 0}, {x.max, y.max, 0});
}

bool ConvexShape::Contains(Vector2 point) const { return Cast(point, {}).has_value(); }

std::optional<float> ConvexShape::Cast(Vector2 origin, Vector2 direction) const {
  if (count == 1) return CastAtDisc(origin - points[0], direction, radius);
  const float area = SignedArea(Corners());
  if (!(std::abs(area) > 0)) return std::nullopt;
  float enter = 0, leave = Mathf::kInfinity;
  for (size_t i = 0; i < count; ++i) {
    // The sign makes the inner side positive for either winding.
    const Vector2 edge = EdgeOf(*this, i) * Mathf::Sign(area);
    const float inside = Vector2::Cross(edge, origin - points[i]), approach = Vector2::Cross(edge, direction);
    // Outside this edge and not coming nearer is a miss. Without a direction this is the whole
    // test.
    if (!(inside >= 0) && !(approach > 0)) return std::nullopt;
    // Keeps the last entry and the first exit. For a square from 0 to 1 and a ray from (-2, 0.5)
    // along x, the left edge gives enter 2 and the right edge leave 3, so the hit is at 2. An
    // origin inside gives a negative value here, and enter stays 0.
    if (approach > 0) enter = std::max(enter, -inside / approach);
    if (approach < 0) leave = std::min(leave, -inside / approach);
  }
  return enter <= leave ? std::optional(enter) : std::nullopt;
}

// Two convex shapes are apart exactly when their shadows are on some axis: the normal of an edge, or for a disc the
// line from its centre to a corner of the other.
std::optional<Penetration> Penetrate(const ConvexShape& a, const ConvexShape& b, float margin) {
  Penetration least{Vector2::Up(), Mathf::kInfinity};
  const auto consider = [&](Vector2 direction) {
    // One axis with a wide enough gap settles the matter, so the remaining ones are skipped.
    if (least.depth < -margin) return;
    const Vector2 axis = direction.Normalized();
    if (axis == Vector2{}) return;
    const Interval first = Project(a, axis), second = Project(b, axis);
    // Tries both ways out. If the first shape spans 2 to 4 and the second 0 to 3, moving the first
    // forwards takes 3 - 2 = 1 and backwards 4 - 0 = 4, so 1 counts.
    if (second.max - first.min < least.depth) least = {axis, second.max - first.min};
    if (first.max - second.min < least.depth) least = {-axis, first.max - second.min};
  };
  // Gives discs with the same centre a way out, as the line between their centres has no
  // direction.
  consider(Vector2::Up());
  for (const auto& [shape, other] : {std::pair(&a, &b), std::pair(&b, &a)}) {
    if (shape->count == 1) {
      for (Vector2 corner : other->Corners()) consider(corner - shape->points[0]);
    } else {
      for (size_t i = 0; i < shape->count; ++i) consider({-EdgeOf(*shape, i).y, EdgeOf(*shape, i).x});
    }
  }
  if (!std::isfinite(least.depth) || least.depth < -margin) return std::nullopt;
  least.point = MeetingPoint(a, b, least.normal);
  return least;
}

std::vector<std::array<Vector2, 3>> Triangulate(std::vector<Vector2> outline) {
  // IsEar expects an anticlockwise outline, so a clockwise one is turned round first.
  if (SignedArea(outline) < 0) std::ranges::reverse(outline);
  std::vector<std::array<Vector2, 3>> triangles;
  // An outline that crosses itself runs out of ears; what is left of it then is dropped.
  for (size_t at = 0, misses = 0; outline.size() >= 3 && misses < outline.size();) {
    const size_t tip = (at + 1) % outline.size();
    const std::array corner{outline[at % outline.size()], outline[tip], outline[(at + 2) % outline.size()]};
    if (IsEar(outline, corner)) {
      // A flat corner is removed without leaving a triangle. A convex outline of five corners,
      // none of them flat, yields three.
      if (SignedArea(corner) > 0) triangles.push_back(corner);
      outline.erase(outline.begin() + static_cast<ptrdiff_t>(tip));
      misses = 0;
    } else {
      ++at;
      // Counts failures in a row; as many as there are corners means a full round without an ear,
      // which ends the loop.
      ++misses;
    }
  }
  return triangles;
}

}  // namespace Engine
