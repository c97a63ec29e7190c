// Where a package's files come from.
#pragma once

#include <memory>
#include <string>

#include "platform/base/enum_names.h"

namespace Engine {

enum class PlayMode {
  LooseFiles,  // A content folder as it is, unpacked.
  Offline,     // Only what is built into the application.
  Host,        // That, the cache, and a server from which the cache is filled.
};
LUMO_ENUM_NAMES(PlayMode, LooseFiles, Offline, Host)

// The two addresses at which a package's file is served.
class IRemoteServices {
 public:
  virtual ~IRemoteServices() = default;
  virtual std::string GetMainUrl(const std::string& file_name) const = 0;
  virtual std::string GetFallbackUrl(const std::string& file_name) const = 0;
};

struct PackageOptions {
  PlayMode mode = PlayMode::Offline;
  // The loose files, or the built-in ones. For these the default is "packages/<name>" in the content directory.
  std::string folder;
  // For host mode. The cache's default is "packages" in the home directory.
  std::shared_ptr<IRemoteServices> remote;
  std::string cache_root;
};

}  // namespace Engine
