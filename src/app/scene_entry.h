// The component of the first scene that begins the launch: it publishes its settings as SceneEntryValues, hands
// exceptions in the log to the crash reporter, and makes the GameEntry. When the first scene is loaded again, in place
// of the others, it gives the running game its new camera, launch picture and sound emitter; otherwise another one does
// nothing.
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

// Removes its object when the game has a camera already. It lets a scene carry a camera and a SceneEntry of its own for
// when it is opened first, and still be added to the running game. Put it before the SceneEntry.
class FirstSceneOnly final : public Engine::Component {
 private:
  void OnCreate() override;
};

}  // namespace Match3
