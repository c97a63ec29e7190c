// The level files, by level id. A file is replaced whole or not at all, and its folder is made when needed.
#pragma once

#include <cstdint>
#include <optional>
#include <string_view>

#include "editor/model/level/level_meta.h"

namespace Match3Editor {

class LevelRepository {
 public:
  // Nothing when there is no such file.
  static std::optional<Engine::Bytes> ReadBinary(int32_t level_id);
  static void SaveBinary(int32_t level_id, std::string_view bytes);
  // Writes the persisted form as it stands: for a level that was read without its runtime form.
  static void SaveBinary(int32_t level_id, const LevelPtr& meta);
  static void SaveJson(int32_t level_id, std::string_view json);
};

}  // namespace Match3Editor
