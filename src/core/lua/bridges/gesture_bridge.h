// Forwards every gesture, wherever it is made, to a script's table: "On" and the gesture's type names the function,
// which gets the gesture's record and its x and y in the world. Some of a component's callbacks are forwarded too.
//
// The world is seen through the camera that was the main one when the bridge was made, or else through the present one.
// With no camera at all a gesture is a NullReferenceError.
#pragma once

#include "core/lua/bridges/table_callbacks.h"
#include "platform/input/gestures.h"

namespace LumoKit::Bridges {

enum class GestureLifeCallback {
  OnCreate,
  Start,
  Update,
  LateUpdate,
  OnDestroy,
  OnApplicationQuit,
  OnApplicationPause
};
LUMO_ENUM_NAMES(GestureLifeCallback, OnCreate, Start, Update, LateUpdate, OnDestroy, OnApplicationQuit,
                OnApplicationPause)

class GestureBridge final : public Engine::Component {
 public:
  // Adds a further bridge and calls the table's OnCreate.
  static void Attach(Engine::SceneObject& object, std::shared_ptr<Engine::Table> table);
  // Lets go of the table: from now on nothing is called, not even OnDestroy.
  void DetachLua();

 private:
  using Life = GestureLifeCallback;

  void OnCreate() override;
  void Start() override { life_.Call(Life::Start); }
  void Update() override { life_.Call(Life::Update); }
  void LateUpdate() override { life_.Call(Life::LateUpdate); }
  void OnDestroy() override;
  void OnApplicationQuit() override { life_.Call(Life::OnApplicationQuit); }
  void OnApplicationPause(bool paused) override { life_.Call(Life::OnApplicationPause, paused); }

  void Forward(Engine::GestureType type, const std::shared_ptr<Engine::Gesture>& gesture);

  TableCallbacks<Life> life_;
  TableCallbacks<Engine::GestureType> gestures_;
  std::vector<Engine::Action<std::shared_ptr<Engine::Gesture>>> handlers_;  // By gesture type.
  Engine::Ref<Engine::Camera> _mainCamera;
};

}  // namespace LumoKit::Bridges
