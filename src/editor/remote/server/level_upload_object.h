// One push of a level: its file, two pictures of it, and what the server lists and searches levels by.
#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "editor/remote/server/et_server.h"
#include "platform/base/delegate.h"

namespace Engine {
class Texture2D;
}

namespace Match3Editor {

class ETServer::LevelUploadObject : public std::enable_shared_from_this<LevelUploadObject> {
 public:
  using Picture = std::shared_ptr<Engine::Texture2D>;
  // The pictures come from the windows, of which this layer knows nothing.
  struct Captures {
    Engine::Delegate<Picture()> edit_view;
    Engine::Delegate<Engine::Task<Picture>(int32_t)> game_view;  // Takes the level's id.
    Engine::Delegate<Picture(int32_t)> game_view_at_once;
  };

  static constexpr int32_t kJpegQuality = 30;

  LevelUploadObject(int32_t level_id, std::string comment, Captures captures)
      : level_id_(level_id), comment_(std::move(comment)), captures_(std::move(captures)) {}

  // Reads the file once, so that all that is sent describes the same bytes. An error when it holds no level.
  void LoadLevelMeta();
  // Each picture is taken once. A copy goes to `save_to` unless that is empty; if it cannot, that is only a warning.
  void LoadEditPreview(std::string_view save_to);
  void LoadGamePreview(std::string_view save_to);
  Engine::Task<> LoadGamePreviewAsync(std::string save_to);

  int32_t LevelId() const { return level_id_; }
  const std::string& Comment() const { return comment_; }
  const Engine::Bytes& Data() const { return data_; }
  int32_t Steps() const { return steps_; }
  // One for each record that the grids use, so an id may repeat.
  const std::vector<int32_t>& ElementIds() const { return element_ids_; }
  const std::vector<int32_t>& BornPoints() const { return born_points_; }
  std::string EditPreviewB64() const;
  std::string GamePreviewB64() const;

 private:
  int32_t level_id_;
  std::string comment_;
  Captures captures_;
  Engine::Bytes data_;
  int32_t steps_ = 0;
  std::vector<int32_t> element_ids_;
  std::vector<int32_t> born_points_;
  Engine::Bytes edit_jpg_;
  Engine::Bytes game_jpg_;
};

}  // namespace Match3Editor
