// Pictures of a level: as the game shows it, and of a part of the screen.
//
// For the game's view the scripts get "CAPTURE_LEVEL", show the level to a camera named "EditorGameCamera" or "Camera",
// and get "CAPTURE_ENDED" afterwards, also when the picture could not be taken.
#pragma once

#include <cstdint>
#include <memory>
#include <string>

#include "platform/scene/task.h"

namespace Engine {
class Camera;
class RectTransform;
class Texture2D;
}  // namespace Engine

namespace Match3Editor {

class LevelCapture : public std::enable_shared_from_this<LevelCapture> {
 public:
  static constexpr int32_t kWidth = 360;
  static constexpr int32_t kHeight = 640;

  // The picture is also written there, as JPEG.
  LevelCapture& SetGameDumpPath(std::string path);
  // Gives the scripts a second to show the level. The object must be owned by shared_ptr.
  Engine::Task<std::shared_ptr<Engine::Texture2D>> Capture(int32_t level_id);
  const std::shared_ptr<Engine::Texture2D>& GamePic() const { return game_pic_; }

 private:
  std::string game_dump_path_;
  std::shared_ptr<Engine::Texture2D> game_pic_;
};

class Capture {
 public:
  // No camera stands for an overlay canvas.
  static std::shared_ptr<Engine::Texture2D> GrabRect(Engine::Ref<Engine::Camera> camera, Engine::RectTransform& area);
};

}  // namespace Match3Editor
