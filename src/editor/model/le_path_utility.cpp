/*
 * Composes the paths of the editor's files as strings, all below one root in the home directory.
 * The methods build on one another, so a change to the root moves everything. No folder is created
 * here.
 */
#include "editor/model/le_path_utility.h"

#include "platform/base/device.h"
#include "platform/base/files.h"
#include "platform/base/format.h"
#include "platform/base/paths.h"

namespace Match3Editor {

using namespace Engine;

std::string LEPathUtility::GetEditorRootPath() { return Paths::Combine(Device::HomeDirectory(), "game", "editor"); }

std::string LEPathUtility::GetLevelRootPath() { return GetEditorRootPath() + "/text/level"; }

// Level 12 is "text/level/12.bytes" under the root, with its JSON form beside it as "12.json".
std::string LEPathUtility::GetBinaryLevelPath(int32_t level_id) {
  return Format("{0}/{1}.bytes", GetLevelRootPath(), level_id);
}

std::string LEPathUtility::GetJsonLevelPath(int32_t level_id) {
  return Format("{0}/{1}.json", GetLevelRootPath(), level_id);
}

std::string LEPathUtility::GetLocalLevelVersionPath() { return GetEditorRootPath() + "/text/local_version.json"; }

// Looks for the binary form only; a level that has just a JSON file counts as absent.
bool LEPathUtility::IsBinaryLevelFileExist(int32_t level_id) { return Files::Exists(GetBinaryLevelPath(level_id)); }

std::string LEPathUtility::ChooseSaveFilePath(std::string_view, std::string_view default_path) {
  return std::string(default_path);
}

}  // namespace Match3Editor
