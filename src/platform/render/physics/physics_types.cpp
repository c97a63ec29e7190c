/*
 * Describes the 2D physics types to the type registry, giving each one a name and listing the
 * members that can be reached by name. RegisterPhysicsTypes is the entry: it runs the helpers for
 * colliders and for bodies, then adds the ray hit and the static queries. Names are plain strings
 * beside member pointers, so renaming a C++ member does not change the registered name.
 */
#include "platform/reflect/describe.h"
#include "platform/render/importers.h"
#include "platform/render/physics/physics_2d.h"
#include "platform/render/physics/rigidbody_2d.h"
#include "platform/render/render_types.h"
#include "platform/scene/scene_object.h"

namespace Engine {
namespace {

void RegisterColliders(TypeRegistry& types) {
  // Ties files that end in .physics.json to this type through ImportDescribed.
  types.Class<PhysicsMaterial2D, Asset>("Engine.PhysicsMaterial2D")
      .With(Importer{{".physics.json"}, &ImportDescribed<PhysicsMaterial2D>})
      .Constructor<>()
      .Field<&PhysicsMaterial2D::Friction>("Friction")
      .Field<&PhysicsMaterial2D::Bounciness>("Bounciness");
  // The members that all colliders share are described once here, and the three shapes below name
  // this class as their base. AttachedRigidbody and Bounds are worked out at each call, so they
  // have a getter and no setter.
  types.Class<Collider2D, Component>("Engine.Collider2D")
      .Field<&Collider2D::Offset>("Offset")
      .Field<&Collider2D::IsTrigger>("IsTrigger")
      .Field<&Collider2D::SharedMaterial>("SharedMaterial")
      .Property<&Collider2D::AttachedRigidbody>("AttachedRigidbody")
      .Property<&Collider2D::Bounds>("Bounds")
      .Method<&Collider2D::OverlapPoint>("OverlapPoint");
  types.Class<BoxCollider2D, Collider2D>("Engine.BoxCollider2D").Field<&BoxCollider2D::Size>("Size");
  types.Class<CircleCollider2D, Collider2D>("Engine.CircleCollider2D").Field<&CircleCollider2D::Radius>("Radius");
  // Points goes through SetPoints because a new outline also needs new triangles; writing the
  // stored points alone would leave the collider with its old shape.
  types.Class<PolygonCollider2D, Collider2D>("Engine.PolygonCollider2D")
      .Property<&PolygonCollider2D::Points, &PolygonCollider2D::SetPoints>("Points");
  types.Class<Collision2D>("Engine.Collision2D")
      .Field<&Collision2D::Collider>("Collider")
      .Field<&Collision2D::Rigidbody>("Rigidbody")
      .Field<&Collision2D::SceneObject>("SceneObject")
      .Field<&Collision2D::OtherCollider>("OtherCollider")
      .Field<&Collision2D::Point>("Point")
      .Field<&Collision2D::Normal>("Normal")
      .Field<&Collision2D::RelativeVelocity>("RelativeVelocity");
}

void RegisterBodies(TypeRegistry& types) {
  types.Enum<RigidbodyType2D>("Engine.RigidbodyType2D");
  types.Enum<ForceMode2D>("Engine.ForceMode2D");
  // Position is a property since the body stores none: it reads and writes the object's transform.
  // The default for AddForce is repeated because a pointer to a method does not carry its default
  // arguments; it has to agree with the header.
  types.Class<Rigidbody2D, Component>("Engine.Rigidbody2D")
      .Field<&Rigidbody2D::BodyType>("BodyType")
      .Field<&Rigidbody2D::Simulated>("Simulated")
      .Field<&Rigidbody2D::Velocity>("Velocity")
      .Field<&Rigidbody2D::AngularVelocity>("AngularVelocity")
      .Field<&Rigidbody2D::Mass>("Mass")
      .Field<&Rigidbody2D::GravityScale>("GravityScale")
      .Field<&Rigidbody2D::Drag>("Drag")
      .Field<&Rigidbody2D::AngularDrag>("AngularDrag")
      .Field<&Rigidbody2D::SharedMaterial>("SharedMaterial")
      .Property<&Rigidbody2D::Position, &Rigidbody2D::SetPosition>("Position")
      .Transient()
      .Method<&Rigidbody2D::AddForce>("AddForce")
      .Defaults(ForceMode2D::Force);
}

}  // namespace

void RegisterPhysicsTypes(TypeRegistry& types) {
  RegisterColliders(types);
  RegisterBodies(types);
  types.Class<RaycastHit2D>("Engine.RaycastHit2D")
      .Field<&RaycastHit2D::Collider>("Collider")
      .Field<&RaycastHit2D::Point>("Point")
      .Field<&RaycastHit2D::Distance>("Distance");
  // Defaults stand for the last parameters, in order: for Raycast, infinity is the distance and
  // kAllLayers the mask. Change them together with those in physics_2d.h.
  types.StaticClass("Engine.Physics2D")
      .StaticProperty<&Physics2D::Gravity, &Physics2D::SetGravity>("Gravity")
      .Static<&Physics2D::OverlapPoint>("OverlapPoint")
      .Defaults(Physics2D::kAllLayers)
      .Static<&Physics2D::OverlapPointAll>("OverlapPointAll")
      .Defaults(Physics2D::kAllLayers)
      .Static<&Physics2D::Raycast>("Raycast")
      .Defaults(Mathf::kInfinity, Physics2D::kAllLayers)
      .Static<&Physics2D::RaycastAll>("RaycastAll")
      .Defaults(Mathf::kInfinity, Physics2D::kAllLayers);
}

}  // namespace Engine
