/*
 * Serves one folder through two hosts under the same paths.
 */
#include "tools/servers/cdn.h"

#include "platform/base/paths.h"
#include "tools/servers/replies.h"

namespace Servers {

Cdn::Cdn(LocalServers& servers)
    : folder_(servers.DataPath("cdn")), main_(servers.GetHost("cdn")), mirror_(servers.GetHost("storage")) {
  for (Host* host : {&main_, &mirror_}) {
    // Drops the leading slash, so "/ovk/a" is looked up as "ovk/a" within the folder.
    host->Get("/ovk/*", [this](const Request& request) { return FileReply(request, folder_, request.path.substr(1)); });
  }
}

std::string Cdn::PathOf(std::string_view relative) const { return Engine::Paths::Inside(folder_, relative); }

}  // namespace Servers
