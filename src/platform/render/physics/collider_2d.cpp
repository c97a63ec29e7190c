/*
 * Turns each collider into convex shapes in world space and answers questions from them.
 * WorldShapes asks the derived class for its shapes through AddShapes at every call, so a moved
 * transform or a changed size counts at once; Bounds and OverlapPoint both build on it.
 * Simulation2D knows a collider from OnEnable to OnDisable.
 */
#include "platform/render/physics/collider_2d.h"

#include <algorithm>

#include "platform/render/physics/rigidbody_2d.h"
#include "platform/render/physics/simulation.h"
#include "platform/scene/scene_object.h"
#include "platform/scene/transform.h"

namespace Engine {
namespace {

// Takes at most four corners, the room that ConvexShape has.
ConvexShape Place(std::span<const Vector2> corners, const Matrix4& to_world) {
  ConvexShape shape;
  for (Vector2 corner : corners) shape.points[shape.count++] = to_world.MultiplyPoint(ToVector3(corner)).XY();
  return shape;
}

}  // namespace

void Collider2D::OnEnable() { Simulation2D::Get().Add(*this); }
void Collider2D::OnDisable() { Simulation2D::Get().Remove(*this); }

Ref<Rigidbody2D> Collider2D::AttachedRigidbody() const { return GetComponentInParent<Rigidbody2D>(); }

std::span<const ConvexShape> Collider2D::WorldShapes() const {
  shapes_.clear();
  // The offset is applied first, in the object's own space, so it turns and scales with the
  // object.
  AddShapes(GetTransform().LocalToWorld() * Matrix4::Translate(ToVector3(Offset)), shapes_);
  return shapes_;
}

Bounds Collider2D::Bounds() const {
  const std::span<const ConvexShape> shapes = WorldShapes();
  // Starts from a real box, or from the object's position if there are no shapes, so that the
  // world's origin is not drawn into the result.
  Engine::Bounds bounds = shapes.empty() ? Engine::Bounds{ToVector3(GetTransform().Position().XY())} : shapes[0].Box();
  for (const ConvexShape& shape : shapes) bounds.Encapsulate(shape.Box());
  return bounds;
}

bool Collider2D::OverlapPoint(Vector2 point) const {
  return std::ranges::any_of(WorldShapes(), [point](const ConvexShape& shape) { return shape.Contains(point); });
}

void BoxCollider2D::AddShapes(const Matrix4& to_world, std::vector<ConvexShape>& shapes) const {
  const Vector2 half = Size / 2;
  const Vector2 corners[] = {-half, {half.x, -half.y}, half, {-half.x, half.y}};
  shapes.push_back(Place(corners, to_world));
}

void CircleCollider2D::AddShapes(const Matrix4& to_world, std::vector<ConvexShape>& shapes) const {
  // The column lengths are the scales along x and y: with 2 and 3, a radius of 0.5 becomes 1.5.
  const float scale = std::max(to_world.columns[0].Magnitude(), to_world.columns[1].Magnitude());
  shapes.push_back({{to_world.Position().XY()}, 1, Radius * scale});
}

void PolygonCollider2D::SetPoints(const std::vector<Vector2>& points) {
  points_ = points;
  // Cut once here, in local space; AddShapes then only has to place the triangles. Both members
  // must change together.
  triangles_ = Triangulate(points);
}

void PolygonCollider2D::AddShapes(const Matrix4& to_world, std::vector<ConvexShape>& shapes) const {
  for (const auto& triangle : triangles_) shapes.push_back(Place(triangle, to_world));
}

}  // namespace Engine
