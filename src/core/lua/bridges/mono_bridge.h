// Gives a script's table the life of a component: each callback of the engine calls the table's function of that name.
#pragma once

#include "core/lua/bridges/table_callbacks.h"
#include "platform/scene/component.h"

namespace LumoKit::Bridges {

enum class MonoCallback {
  OnCreate,
  Start,
  FixedUpdate,
  Update,
  LateUpdate,
  OnEnable,
  OnDisable,
  OnDestroy,
  OnApplicationQuit,
  OnApplicationPause,
  OnApplicationFocus,
  OnEscapeKeyDown,
};
LUMO_ENUM_NAMES(MonoCallback, OnCreate, Start, FixedUpdate, Update, LateUpdate, OnEnable, OnDisable, OnDestroy,
                OnApplicationQuit, OnApplicationPause, OnApplicationFocus, OnEscapeKeyDown)

class MonoBridge final : public Engine::Component {
 public:
  // Adds a further bridge and calls the table's OnCreate. The first enable has passed by then, and is not forwarded.
  static void Attach(Engine::SceneObject& object, std::shared_ptr<Engine::Table> table);
  // Lets go of the table: from now on nothing is called, not even OnDestroy.
  void DetachLua() { lua_.Release(); }
  // Tells the scripts' notification callback. A target for the events of clips.
  void NotifyToLua(std::string_view event_name);

 private:
  void Start() override { lua_.Call(MonoCallback::Start); }
  void FixedUpdate() override { lua_.Call(MonoCallback::FixedUpdate); }
  void Update() override;
  void LateUpdate() override { lua_.Call(MonoCallback::LateUpdate); }
  void OnEnable() override { lua_.Call(MonoCallback::OnEnable); }
  void OnDisable() override { lua_.Call(MonoCallback::OnDisable); }
  void OnDestroy() override;
  void OnApplicationQuit() override { lua_.Call(MonoCallback::OnApplicationQuit); }
  void OnApplicationPause(bool paused) override { lua_.Call(MonoCallback::OnApplicationPause, paused); }
  void OnApplicationFocus(bool focused) override { lua_.Call(MonoCallback::OnApplicationFocus, focused); }

  TableCallbacks<MonoCallback> lua_;
};

}  // namespace LumoKit::Bridges
