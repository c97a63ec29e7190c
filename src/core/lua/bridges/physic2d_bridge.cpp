/*
 * Filters 2D contacts by the other object's tag and passes the rest to the bound table, each with
 * that tag as the second argument. Attach and Detach only change the binding; the component stays
 * on its object, so a table can be bound again later.
 */
#include "core/lua/bridges/physic2d_bridge.h"

#include "platform/scene/scene_object.h"

using namespace Engine;

namespace LumoKit::Bridges {
namespace {

// A missing object counts as untagged, so the callers can read the tag once this is true.
bool IsTagged(Ref<SceneObject> object) { return object && object->Tag() != SceneObject::kUntagged; }

}  // namespace

void Physic2dBridge::Attach(SceneObject& object, std::shared_ptr<Table> table) {
  const auto bridge = object.GetComponent<Physic2dBridge>();
  if (!bridge) throw NullReferenceError(object.Path() + " has no Physic2dBridge");
  bridge->lua_.Bind(std::move(table));
}

void Physic2dBridge::Detach(SceneObject& object) {
  if (const auto bridge = object.GetComponent<Physic2dBridge>()) bridge->DetachLua();
}

void Physic2dBridge::OnCollisionEnter2D(const std::shared_ptr<Collision2D>& collision) {
  if (!collision || !IsTagged(collision->SceneObject)) return;
  lua_.Call(ContactCallback::OnCollisionEnter2D, collision, collision->SceneObject->Tag());
}

void Physic2dBridge::OnTriggerEnter2D(Ref<Collider2D> other) {
  if (!other || !IsTagged(other->GetObject())) return;
  lua_.Call(ContactCallback::OnTriggerEnter2D, other, other->GetObject().Tag());
}

}  // namespace LumoKit::Bridges
