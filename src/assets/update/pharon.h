// The status file on the CDN: which entry-point server answers for which app versions.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "assets/update/version.h"

namespace Assets::AssetUpdate {

// Only what the host acts on is read, so the file's other keys may hold anything. What it leaves out is empty.
struct Pharon {
  struct Server {
    std::string url;
    std::string version_min;  // Both inclusive.
    std::string version_max;
  };

  // Raises FormatError.
  static Pharon Parse(std::string_view json);

  const std::string& Id() const { return id; }
  // The first whose range holds the version, or null. A malformed range before it is a FormatError.
  const Server* QueryServer(const Version& app_version) const;

  std::string id;
  std::vector<Server> Servers;
};

}  // namespace Assets::AssetUpdate
