// Shapes in the plane of x and y that can be asked about and that notice each other. They follow their transforms at
// once. Two colliders make contact only if one of them is moved by a Rigidbody2D.
#pragma once

#include <memory>
#include <vector>

#include "platform/base/matrix.h"
#include "platform/render/physics/shape.h"
#include "platform/scene/asset.h"
#include "platform/scene/component.h"

namespace Engine {

class Collider2D;
class Rigidbody2D;

// Between two colliders the frictions' geometric mean and the greater bounciness count.
struct PhysicsMaterial2D : Asset {
  float Friction = 0.4f;
  float Bounciness = 0;
};

// As the receiver sees it.
struct Collision2D {
  // What was hit.
  Ref<Collider2D> Collider;
  Ref<Rigidbody2D> Rigidbody;
  Ref<Engine::SceneObject> SceneObject;
  // The receiver's own.
  Ref<Collider2D> OtherCollider;
  Vector2 Point;
  // Towards the receiver.
  Vector2 Normal;
  // Of what was hit, against the receiver, before the impact.
  Vector2 RelativeVelocity;
};

// A component that derives from this hears of the contacts of the colliders and of the body on its object, after the
// fixed step in which they began.
class ContactListener2D {
 public:
  virtual void OnCollisionEnter2D(const std::shared_ptr<Collision2D>&) {}
  virtual void OnTriggerEnter2D(Ref<Collider2D>) {}

 protected:
  ~ContactListener2D() = default;
};

class Collider2D : public Component {
 public:
  Vector2 Offset;
  // A trigger reports overlaps and stops nothing.
  bool IsTrigger = false;
  // Null: the body's.
  std::shared_ptr<PhysicsMaterial2D> SharedMaterial;

  // The nearest on or above this object.
  Ref<Rigidbody2D> AttachedRigidbody() const;
  // In world space.
  Engine::Bounds Bounds() const;
  bool OverlapPoint(Vector2 point) const;
  // Valid until the next call.
  std::span<const ConvexShape> WorldShapes() const;

 protected:
  void OnEnable() override;
  void OnDisable() override;
  // `to_world` includes the offset.
  virtual void AddShapes(const Matrix4& to_world, std::vector<ConvexShape>& shapes) const = 0;

 private:
  mutable std::vector<ConvexShape> shapes_;
};

class BoxCollider2D : public Collider2D {
 public:
  Vector2 Size{1, 1};

 private:
  void AddShapes(const Matrix4& to_world, std::vector<ConvexShape>& shapes) const override;
};

// Under an uneven scale it stays a circle, of the larger one.
class CircleCollider2D : public Collider2D {
 public:
  float Radius = 0.5f;

 private:
  void AddShapes(const Matrix4& to_world, std::vector<ConvexShape>& shapes) const override;
};

// The outline may be concave, but must not cross itself.
class PolygonCollider2D : public Collider2D {
 public:
  const std::vector<Vector2>& Points() const { return points_; }
  void SetPoints(const std::vector<Vector2>& points);

 private:
  void AddShapes(const Matrix4& to_world, std::vector<ConvexShape>& shapes) const override;

  std::vector<Vector2> points_;
  std::vector<std::array<Vector2, 3>> triangles_;
};

}  // namespace Engine
