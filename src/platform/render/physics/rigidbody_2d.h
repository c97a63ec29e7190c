// Moves its object in each fixed step, and with it the colliders on and below the object. Contacts push a dynamic body,
// bounce it and slow it; they never turn it.
#pragma once

#include <memory>

#include "platform/base/enum_names.h"
#include "platform/render/physics/collider_2d.h"

namespace Engine {

// A kinematic body goes by its velocity alone; a static one does not move.
enum class RigidbodyType2D { Dynamic, Kinematic, Static };
LUMO_ENUM_NAMES(RigidbodyType2D, Dynamic, Kinematic, Static)

enum class ForceMode2D { Force, Impulse };
LUMO_ENUM_NAMES(ForceMode2D, Force, Impulse)

class Rigidbody2D : public Component {
 public:
  RigidbodyType2D BodyType = RigidbodyType2D::Dynamic;
  // When off, the body stands still and its colliders count for nothing.
  bool Simulated = true;
  Vector2 Velocity;
  // Degrees a second, anticlockwise.
  float AngularVelocity = 0;
  float Mass = 1;
  float GravityScale = 1;
  float Drag = 0;
  float AngularDrag = 0.05f;
  std::shared_ptr<PhysicsMaterial2D> SharedMaterial;

  Vector2 Position() const;
  void SetPosition(Vector2 position);
  // A force lasts for the next step.
  void AddForce(Vector2 force, ForceMode2D mode = ForceMode2D::Force);
  // 0 for a body that nothing can push.
  float InverseMass() const;

 protected:
  void OnEnable() override;
  void OnDisable() override;

 private:
  friend class Simulation2D;

  void Advance(float seconds, Vector2 gravity);

  Vector2 force_;
};

}  // namespace Engine
