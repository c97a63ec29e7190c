// The studio's static file server, on the host "static": it serves the folder "static" of the data folder, in ranges if
// asked. An outside level from 1 to 950 that has no file there is answered with one of the sample levels.
#pragma once

#include <string>
#include <string_view>

#include "tools/servers/local_servers.h"

namespace Servers {

class StaticFiles {
 public:
  explicit StaticFiles(LocalServers& servers);

  Host& GetHost() const { return host_; }
  // The file and the address of a path such as "m3/qn-level/7.json".
  std::string PathOf(std::string_view relative) const;
  std::string UrlOf(std::string_view relative) const;

 private:
  Reply Serve(const Request& request) const;

  Host& host_;
  std::string folder_;
};

}  // namespace Servers
