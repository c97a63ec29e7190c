/*
 * Builds the tool's paths under the home directory and finds the curve files there, taking each
 * level's id from its file name.
 */
#include "editor/remote/progress/cfg_const.h"

#include "platform/base/device.h"
#include "platform/base/files.h"
#include "platform/base/paths.h"
#include "platform/base/text.h"

namespace Match3Editor::CfgConst {

using namespace Engine;

std::string WritableRoot() { return Paths::Combine(Device::HomeDirectory(), "GameStorage/editor/lv_config"); }

std::string VersionFilePath() { return WritableRoot() + "/config_version.json"; }

std::vector<CurveFile> ListCurveFiles() {
  std::vector<CurveFile> files;
  for (const std::string& name : Files::List(WritableRoot())) {
    if (Paths::Extension(name) != ".bytes") continue;
    const std::string stem = Paths::Stem(name);
    // The trimmed stem's length is where the digits begin: "curve12" trims to "curve", so
    // substr(5) gives "12".
    files.push_back({stem.substr(Text::TrimEnd(stem, "0123456789").size()), Paths::Combine(WritableRoot(), name)});
  }
  return files;
}

}  // namespace Match3Editor::CfgConst
