/*
 * Moves the 2D bodies by a fixed step, pushes touching solid colliders apart and tells listeners
 * about contacts that have just begun. Step advances the bodies, FindContacts fills contacts_, and
 * TakeNewContacts compares these with touching_, the pairs of the step before. Collide and
 * Separate then correct velocities and positions, and Tell calls the listeners last. parties_ and
 * contacts_ hold raw pointers, so they are rebuilt before use and must not be read once listeners,
 * which may remove colliders, have run.
 */
#include "platform/render/physics/simulation.h"

#include <algorithm>
#include <cmath>

#include "platform/base/log.h"
#include "platform/render/physics/rigidbody_2d.h"
#include "platform/scene/scene_object.h"
#include "platform/scene/time.h"
#include "platform/scene/world.h"

namespace Engine {
namespace {

// Colliders this near still touch, so that a resting body does not enter its contact again and again.
constexpr float kContactMargin = 0.01f;
// Slower impacts do not bounce, which lets a body come to rest.
constexpr float kMinBounceSpeed = 1;
// Passes over the contacts, for an impulse to travel through a pile.
constexpr int kSolverPasses = 8;

bool Moves(const Rigidbody2D* body) { return body && body->BodyType != RigidbodyType2D::Static; }
float InverseMassOf(const Rigidbody2D* body) { return body ? body->InverseMass() : 0; }
// A body that does not move counts as at rest, whatever its Velocity holds.
Vector2 VelocityOf(const Rigidbody2D* body) { return Moves(body) ? body->Velocity : Vector2{}; }

bool IsSolid(const auto& contact) { return !contact.a.collider->IsTrigger && !contact.b.collider->IsTrigger; }

// The collider's own material goes before its body's.
const PhysicsMaterial2D& MaterialOf(const auto& party) {
  static const PhysicsMaterial2D kDefault;
  if (party.collider->SharedMaterial) return *party.collider->SharedMaterial;
  return party.body && party.body->SharedMaterial ? *party.body->SharedMaterial : kDefault;
}

// Depth can be negative, for colliders that are apart but within the margin. Once a pair is found
// at depth 0.2, the limit given to Penetrate becomes -0.2.
std::optional<Penetration> Deepest(const Collider2D& a, const Collider2D& b) {
  std::optional<Penetration> deepest;
  for (const auto others = b.WorldShapes(); const ConvexShape& shape : a.WorldShapes()) {
    for (const ConvexShape& other : others) {
      // Outlines have hundreds of pairs, and most are given up early because they cannot be deeper.
      const std::optional<Penetration> found = Penetrate(shape, other, deepest ? -deepest->depth : kContactMargin);
      if (found && (!deepest || found->depth > deepest->depth)) deepest = found;
    }
  }
  return deepest;
}

// Shares a change of the first body against the second between the two, the lighter taking more.
void Share(const auto& contact, Vector2 change, auto apply) {
  // Inverse masses of 1 and 0.5 give the first body 2/3 of the change and the second 1/3, the
  // opposite way. With two zeros neither division is reached.
  const float a = InverseMassOf(contact.a.body), b = InverseMassOf(contact.b.body);
  if (a > 0) apply(*contact.a.body, change * (a / (a + b)));
  if (b > 0) apply(*contact.b.body, change * (-b / (a + b)));
}

void Collide(const auto& contact) {
  const Vector2 normal = contact.penetration.normal, velocity = VelocityOf(contact.a.body) - VelocityOf(contact.b.body);
  const float approach = -Vector2::Dot(velocity, normal);
  // The normal points from b towards a, so a positive approach means closing in. The negated test
  // drops NaN as well.
  if (!(approach > 0)) return;
  const PhysicsMaterial2D &a = MaterialOf(contact.a), &b = MaterialOf(contact.b);
  // Closing at 4 with a bounciness of 0.5 gives a push of 6: 4 to stop and 2 to part again.
  const float push = approach * (1 + (approach < kMinBounceSpeed ? 0 : std::max(a.Bounciness, b.Bounciness)));
  const float friction = std::sqrt(std::max(a.Friction * b.Friction, 0.0f));
  // Without its part along the normal, the velocity is pure sliding. Frictions of 0.4 and 0.9
  // combine to 0.6, so a push of 6 brakes the sliding by up to 3.6 but cannot reverse it.
  const Vector2 braking = Vector2::ClampMagnitude(velocity + normal * approach, friction * push);
  Share(contact, normal * push - braking, [](Rigidbody2D& body, Vector2 change) { body.Velocity += change; });
}

void Separate(const auto& contact) {
  // Measured afresh, since earlier contacts and passes have moved bodies after the contact was
  // found.
  const std::optional<Penetration> now = Deepest(*contact.a.collider, *contact.b.collider);
  if (!now || now->depth <= 0) return;
  Share(contact, now->normal * now->depth,
        [](Rigidbody2D& body, Vector2 way) { body.SetPosition(body.Position() + way); });
}

void Tell(const std::shared_ptr<Collision2D>& collision) {
  const Ref<Collider2D> own = collision->OtherCollider, other = collision->Collider;
  if (!own || !other) return;
  const bool trigger = own->IsTrigger || other->IsTrigger;
  auto listeners = own->GetComponents<ContactListener2D>();
  // A body on the collider's own object is skipped, or its listeners would be called twice.
  if (const Ref<Rigidbody2D> body = own->AttachedRigidbody(); body && &body->GetObject() != &own->GetObject()) {
    for (Ref<ContactListener2D> listener : body->GetComponents<ContactListener2D>()) listeners.push_back(listener);
  }
  for (Ref<ContactListener2D> listener : listeners) {
    // An earlier listener may have destroyed this one.
    if (!listener) continue;
    CatchAndLog([&] { trigger ? listener->OnTriggerEnter2D(other) : listener->OnCollisionEnter2D(collision); });
  }
}

}  // namespace

Simulation2D& Simulation2D::Get() { return World::Get<Simulation2D>(); }

Simulation2D::Simulation2D() {
  World::OnPhase(Phase::Physics, [this] { Step(Time::FixedDeltaTime()); });
}

void Simulation2D::Remove(Collider2D& collider) {
  std::erase(colliders_, &collider);
  // Erasing keeps the order, so touching_ stays sorted. A collider that is added back is reported
  // as a new contact.
  std::erase_if(touching_,
                [gone = collider.GetHandle()](Pair pair) { return pair.first == gone || pair.second == gone; });
}

void Simulation2D::Step(float seconds) {
  if (bodies_.empty()) return touching_.clear();
  for (Rigidbody2D* body : bodies_) body->Advance(seconds, gravity);
  FindContacts();
  // Taken before the solver changes the velocities, so that listeners get the speed of the impact,
  // and before triggers are dropped, so that these are reported too.
  const std::vector<std::shared_ptr<Collision2D>> news = TakeNewContacts();
  std::erase_if(contacts_, [](const Contact& contact) { return !IsSolid(contact); });
  for (int pass = 0; pass < kSolverPasses; ++pass) {
    for (const Contact& contact : contacts_) {
      Collide(contact);
      Separate(contact);
    }
  }
  for (const auto& collision : news) Tell(collision);
}

// Sweeps along x, so that only colliders whose boxes meet are compared.
void Simulation2D::FindContacts() {
  parties_.clear();
  contacts_.clear();
  for (Collider2D* collider : colliders_) {
    Party party{collider, collider->AttachedRigidbody().Get(), collider->Bounds()};
    party.box.extents += Vector3::One() * kContactMargin;
    // A NaN edge would break the ordering that the sort relies on.
    if ((!party.body || party.body->Simulated) && std::isfinite(party.box.Min().x)) parties_.push_back(party);
  }
  std::ranges::sort(parties_, {}, [](const Party& party) { return party.box.Min().x; });
  for (auto a = parties_.begin(); a != parties_.end(); ++a) {
    // With a spanning 0 to 2 and later boxes starting at 1 and 3, the second ends the loop,
    // because those after it start no earlier.
    for (auto b = a + 1; b != parties_.end() && b->box.Min().x <= a->box.Max().x; ++b) {
      // Equal bodies include two nulls, so colliders without a body never meet each other.
      if (a->body == b->body || !(Moves(a->body) || Moves(b->body)) || !a->box.Intersects(b->box)) continue;
      if (const auto penetration = Deepest(*a->collider, *b->collider)) contacts_.push_back({*a, *b, *penetration});
    }
  }
}

std::vector<std::shared_ptr<Collision2D>> Simulation2D::TakeNewContacts() {
  const auto pair_of = [](const Contact& contact) -> Pair {
    // The smaller handle goes first, so a pair is recognized even if the sweep meets its colliders
    // in the other order.
    return std::minmax({contact.a.collider->GetHandle(), contact.b.collider->GetHandle()});
  };
  std::vector<std::shared_ptr<Collision2D>> news;
  const auto report = [&](const Party& own, const Party& other, Vector2 point, Vector2 normal) {
    news.push_back(std::make_shared<Collision2D>(other.collider, other.body, other.collider->GetObject(), own.collider,
                                                 point, normal, VelocityOf(other.body) - VelocityOf(own.body)));
  };
  for (const Contact& contact : contacts_) {
    if (std::ranges::binary_search(touching_, pair_of(contact))) continue;
    report(contact.a, contact.b, contact.penetration.point, contact.penetration.normal);
    report(contact.b, contact.a, contact.penetration.point, -contact.penetration.normal);
  }
  touching_.clear();
  for (const Contact& contact : contacts_) touching_.push_back(pair_of(contact));
  std::ranges::sort(touching_);
  return news;
}

}  // namespace Engine
