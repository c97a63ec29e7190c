/*
 * Moves a body's transform by its velocities, one step for each call of Advance. Impulses change
 * the velocity at once, while forces add up in force_ until the next step uses them.
 */
#include "platform/render/physics/rigidbody_2d.h"

#include <utility>

#include "platform/render/physics/simulation.h"
#include "platform/scene/transform.h"

namespace Engine {

void Rigidbody2D::OnEnable() { Simulation2D::Get().Add(*this); }
void Rigidbody2D::OnDisable() { Simulation2D::Get().Remove(*this); }

Vector2 Rigidbody2D::Position() const { return GetTransform().Position().XY(); }

void Rigidbody2D::SetPosition(Vector2 position) {
  GetTransform().SetPosition(ToVector3(position, GetTransform().Position().z));
}

float Rigidbody2D::InverseMass() const {
  // The floor under the mass prevents a division by zero: a mass of 0 counts as 0.0001 and gives
  // about 10000.
  return BodyType == RigidbodyType2D::Dynamic ? 1 / Mathf::Max(Mass, 1e-4f) : 0;
}

void Rigidbody2D::AddForce(Vector2 force, ForceMode2D mode) {
  if (mode == ForceMode2D::Impulse) {
    Velocity += force * InverseMass();
  } else {
    force_ += force;
  }
}

void Rigidbody2D::Advance(float seconds, Vector2 gravity) {
  // Emptied before the early return, so forces on a static or switched-off body are lost and do
  // not burst out later.
  const Vector2 force = std::exchange(force_, {});
  if (!Simulated || BodyType == RigidbodyType2D::Static) return;
  if (BodyType == RigidbodyType2D::Dynamic) {
    // Dividing lets drag slow the body but never reverse it: a drag of 2 over half a second halves
    // the velocity. The position below then uses the new velocity.
    Velocity = (Velocity + (gravity * GravityScale + force * InverseMass()) * seconds) / (1 + Drag * seconds);
    AngularVelocity /= 1 + AngularDrag * seconds;
  }
  if (Velocity != Vector2{}) SetPosition(Position() + Velocity * seconds);
  if (AngularVelocity != 0) {
    const Quaternion turn = Quaternion::AngleAxis(AngularVelocity * seconds, Vector3::Forward());
    GetTransform().SetRotation((turn * GetTransform().Rotation()).Normalized());
  }
}

}  // namespace Engine
