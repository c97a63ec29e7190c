// Bringing the package "Default" up, and refreshing it for a soft restart: which version to load, and whether all that
// the scripts may load synchronously is there. AssetApi is the way to these.
#pragma once

#include <optional>
#include <string>

#include "platform/scene/task.h"

namespace Assets {

// In host mode, what the version lacks is fetched first. A downloaded version gives way to the built-in one when that
// fails, when its manifest is not to be had, or when its entry script is empty or absent.
Engine::Task<bool> InitializePackagesAsync();

// The version that the marker in `package_root` names, if that is newer than the build's and its manifest is there.
Engine::Task<std::string> ChoosePackageVersion(std::string package_name, std::string package_root);

struct RefreshOutcome {
  std::optional<std::string> current_version;
  std::optional<std::string> target_version;
  std::optional<std::string> error;  // None on success.
};

// Unloads everything and moves to the version that the next start would choose. There is no fallback here.
Engine::Task<RefreshOutcome> RefreshDefaultPackage();

}  // namespace Assets
