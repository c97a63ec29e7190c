/*
 * Turns a level id into the path of its binary or JSON file and passes the bytes on to Files.
 * Saving a level object serializes it and then goes through the raw-bytes overload.
 */
#include "editor/model/level/level_repository.h"

#include "editor/model/le_path_utility.h"
#include "editor/model/level/flat_buffers_help.h"
#include "platform/base/files.h"
#include "platform/base/log.h"

namespace Match3Editor {

using namespace Engine;

std::optional<Bytes> LevelRepository::ReadBinary(int32_t level_id) {
  return Files::TryRead(LEPathUtility::GetBinaryLevelPath(level_id));
}

void LevelRepository::SaveBinary(int32_t level_id, std::string_view bytes) {
  Files::Write(LEPathUtility::GetBinaryLevelPath(level_id), bytes);
}

void LevelRepository::SaveBinary(int32_t level_id, const LevelPtr& meta) {
  // Returning before the write keeps whatever file the id already has.
  if (!meta) return Log::Error("LevelRepository.SaveBinary meta is null");
  SaveBinary(level_id, FlatBuffersHelp::Serialize(*meta));
}

void LevelRepository::SaveJson(int32_t level_id, std::string_view json) {
  Files::Write(LEPathUtility::GetJsonLevelPath(level_id), json);
}

}  // namespace Match3Editor
