// Tells a script's table of the 2D contacts that its object makes with tagged objects. It is placed in the scene file.
#pragma once

#include "core/lua/bridges/table_callbacks.h"
#include "platform/render/physics/collider_2d.h"

namespace LumoKit::Bridges {

enum class ContactCallback { OnCollisionEnter2D, OnTriggerEnter2D };
LUMO_ENUM_NAMES(ContactCallback, OnCollisionEnter2D, OnTriggerEnter2D)

class Physic2dBridge final : public Engine::Component, public Engine::ContactListener2D {
 public:
  // Replaces an earlier table. NullReferenceError when the object has no such bridge: none is added.
  static void Attach(Engine::SceneObject& object, std::shared_ptr<Engine::Table> table);
  // Does nothing when the object has none.
  static void Detach(Engine::SceneObject& object);
  void DetachLua() { lua_.Release(); }

  void OnCollisionEnter2D(const std::shared_ptr<Engine::Collision2D>& collision) override;
  void OnTriggerEnter2D(Engine::Ref<Engine::Collider2D> other) override;

 private:
  TableCallbacks<ContactCallback> lua_;
};

}  // namespace LumoKit::Bridges
