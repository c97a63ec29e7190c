/*
 * Adds one handler per gesture type when the component is created, and removes them when it is
 * destroyed. Between those, Forward passes a gesture on if the bound table has a function for it.
 */
#include "core/lua/bridges/gesture_bridge.h"

using namespace Engine;

namespace LumoKit::Bridges {

void GestureBridge::Attach(SceneObject& object, std::shared_ptr<Table> table) {
  if (!table) ThrowNullReference("the Lua table");
  GestureBridge& bridge = *object.AddComponent<GestureBridge>();
  bridge.life_.Bind(table);
  bridge.gestures_.Bind(table, "On");
  bridge.life_.Call(Life::OnCreate);
}

void GestureBridge::DetachLua() {
  life_.Release();
  gestures_.Release();
}

void GestureBridge::OnCreate() {
  _mainCamera = Camera::Main();
  for (size_t i = 0; i < kGestureTypeCount; ++i) {
    const auto type = static_cast<GestureType>(i);
    handlers_.emplace_back(
        Guarded(this, [this, type](const std::shared_ptr<Gesture>& gesture) { Forward(type, gesture); }));
    // Kept in the order of the types, so that OnDestroy can remove each handler from the event it
    // was added to.
    Gestures::On(type).Add(handlers_.back());
  }
}

void GestureBridge::OnDestroy() {
  for (size_t i = 0; i < handlers_.size(); ++i) Gestures::On(static_cast<GestureType>(i)).Remove(handlers_[i]);
  // Runs on leaving the scope, so the table is released after its OnDestroy, even if that throws.
  const ScopeExit detach([this] { DetachLua(); });
  life_.Call(Life::OnDestroy);
}

void GestureBridge::Forward(GestureType type, const std::shared_ptr<Gesture>& gesture) {
  // Checked first, so a gesture that the script does not handle needs no camera.
  if (!gestures_.Has(type)) return;
  if (!gesture) return gestures_.Call(type);
  if (!_mainCamera) _mainCamera = Camera::Main();
  const Vector3 world =
      Deref(_mainCamera, "the main camera").ScreenToWorldPoint({gesture->Position.x, gesture->Position.y, 0});
  gestures_.Call(type, gesture, world.x, world.y);
}

}  // namespace LumoKit::Bridges
