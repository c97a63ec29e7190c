// What the first scene's SceneEntry publishes for the rest of the host, and the level editor's addresses. They are kept
// here, below the component, so that every layer can read them; only SceneEntry writes them.
#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "platform/base/ref.h"
#include "platform/packages/package_options.h"

namespace Engine {
class Camera;
}

namespace Match3 {

struct SceneEntryValues {
  // Prefixes in the object storage.
  static constexpr std::string_view OssLevelRepoPrefix = "m3/level_repo";
  static constexpr std::string_view OssLevelConfigPrefix = "m3/level_config";

  // The tool server's two endpoints, with no final slash.
  static std::string LevelDataUrl();
  static std::string ConfigDataUrl();
  // The base address of the AI play-testing service, with one.
  static std::string AiServerUrl();

  // The world's one set.
  static SceneEntryValues& Get();

  bool HasError() const { return LastError && !LastError->empty(); }
  void ClearLastError() { LastError.reset(); }

  // The last exception or failed assertion in the engine's log.
  std::optional<std::string> LastError;
  // The first scene is the level editor's, so the game's start function is not called.
  bool FromEditor = false;
  Engine::Ref<Engine::Camera> GameCamera;
  Engine::Ref<Engine::Camera> SceneCamera;
  std::string LuaStartMethod;
  Engine::PlayMode AssetPlayMode = Engine::PlayMode::Host;
};

}  // namespace Match3
