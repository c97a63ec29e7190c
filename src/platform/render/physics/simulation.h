// The enabled colliders and bodies, and the fixed step that moves them and finds their contacts.
#pragma once

#include <utility>
#include <vector>

#include "platform/render/physics/collider_2d.h"

namespace Engine {

class Simulation2D {
 public:
  static Simulation2D& Get();

  Simulation2D();

  Vector2 gravity{0, -9.81f};

  const std::vector<Collider2D*>& Colliders() const { return colliders_; }
  void Add(Collider2D& collider) { colliders_.push_back(&collider); }
  void Remove(Collider2D& collider);
  void Add(Rigidbody2D& body) { bodies_.push_back(&body); }
  void Remove(Rigidbody2D& body) { std::erase(bodies_, &body); }

 private:
  struct Party {
    Collider2D* collider;
    Rigidbody2D* body;
    Bounds box;
  };

  struct Contact {
    Party a, b;
    Penetration penetration;
  };

  using Pair = std::pair<Handle, Handle>;

  void Step(float seconds);
  void FindContacts();
  // Notes who touches, and returns both parties' views of each contact that is new.
  std::vector<std::shared_ptr<Collision2D>> TakeNewContacts();

  std::vector<Collider2D*> colliders_;
  std::vector<Rigidbody2D*> bodies_;
  std::vector<Party> parties_;
  std::vector<Contact> contacts_;
  // Sorted.
  std::vector<Pair> touching_;
};

}  // namespace Engine
