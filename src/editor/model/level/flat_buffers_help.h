// Between a level's persisted form and its file. The file has no room for an optional number of 0 or less, nor for an
// empty list of an element: they read back as absent. Nothing here needs the tables, so it runs on any thread.
#pragma once

#include <cstdint>
#include <memory>
#include <string_view>

#include "editor/model/level/level_meta.h"

namespace gen::fbs {
struct LevelMetaStructureT;
}

namespace Match3Editor {

class FlatBuffersHelp {
 public:
  // An entry that is too short, or a grid that is smaller than its page, is an error.
  static gen::fbs::LevelMetaStructureT ValueToTransfer(const LevelMeta& level);
  static Engine::Bytes Serialize(const LevelMeta& level);
  static Engine::Bytes Serialize(const LevelMeta& level, std::string_view path);

  // Null when a table that every level has is missing, or a grid is smaller than its page. A page that is larger than
  // any board is a FormatError.
  static LevelPtr TransferToValue(const gen::fbs::LevelMetaStructureT& file);
  // Bytes that do not pass the verifier are a FormatError, here and below.
  static LevelPtr Deserialize(std::string_view bytes);
  static LevelPtr DeserializeFile(std::string_view path);

  // These read one number in place.
  static int32_t DeserializeStep(std::string_view bytes);
  static int32_t DeserializeStepFile(std::string_view path);
  static int32_t DeserializeLevelType(std::string_view bytes);
};

}  // namespace Match3Editor
