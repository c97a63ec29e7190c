// Where the editor keeps its files. Safe on any thread.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>

namespace Match3Editor {

class LEPathUtility {
 public:
  static std::string GetEditorRootPath();
  static std::string GetLevelRootPath();
  static std::string GetBinaryLevelPath(int32_t level_id);
  static std::string GetJsonLevelPath(int32_t level_id);
  static std::string GetLocalLevelVersionPath();
  static bool IsBinaryLevelFileExist(int32_t level_id);
  // Where a report of the kind `key` is to be saved. There is no file dialog, so it is always the default.
  static std::string ChooseSaveFilePath(std::string_view key, std::string_view default_path);
};

}  // namespace Match3Editor
