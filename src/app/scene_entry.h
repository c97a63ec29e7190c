// The component of the first scene that begins the launch: it publishes its settings as SceneEntryValues, hands
// exceptions in the log to the crash reporter, and makes the GameEntry. Once the scripts run, another one does nothing.
#pragma once

#include <memory>
#include <string>

#include "platform/packages/package_options.h"
#include "platform/scene/component.h"

namespace Engine {
class Camera;
class ShaderVariantCollection;
}  // namespace Engine

namespace Match3 {

class SceneEntry final : public Engine::Component {
 public:
  static void ConfigureLogSystem();

  Engine::Ref<Engine::Camera> gameCamera;
  Engine::Ref<Engine::Camera> sceneCamera;
  bool fromEditor = false;
  std::string luaStartMethod;
  Engine::PlayMode AssetPlayMode = Engine::PlayMode::Host;
  std::shared_ptr<Engine::ShaderVariantCollection> eg_SVC;

 private:
  void OnCreate() override;
};

// Removes its object when the launch has begun already. It lets a scene carry a camera and a SceneEntry of its own for
// when it is opened first, and still be loaded into the running game. Put it before the SceneEntry.
class FirstSceneOnly final : public Engine::Component {
 private:
  void OnCreate() override;
};

}  // namespace Match3
