// The entry-point service, with the status file through which the CDN names it. It tells each app version the revision
// that was packed last into that version's folder of the CDN; while there is none, the app's own.
#pragma once

#include "tools/servers/cdn.h"

namespace Servers {

class EntryPoint {
 public:
  EntryPoint(LocalServers& servers, const Cdn& cdn);

  Host& GetHost() const { return host_; }

 private:
  Reply StatusFile() const;
  Reply Greet(const Request& request) const;

  const Cdn& cdn_;
  Host& host_;
};

}  // namespace Servers
