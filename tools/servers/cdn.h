// The asset CDN, and the object storage as its mirror: the hosts "cdn" and "storage" both serve the folder "cdn" of the
// data folder. Publishing an update is copying a package's files there.
#pragma once

#include <string>
#include <string_view>

#include "tools/servers/local_servers.h"

namespace Servers {

class Cdn {
 public:
  explicit Cdn(LocalServers& servers);

  Host& Main() const { return main_; }
  Host& Mirror() const { return mirror_; }
  // The file or folder behind an address's path, such as "ovk/android_1.8".
  std::string PathOf(std::string_view relative) const;

 private:
  std::string folder_;
  Host& main_;
  Host& mirror_;
};

}  // namespace Servers
