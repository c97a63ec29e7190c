#include "tools/servers/cdn.h"
#include "tools/servers/entry_point.h"
#include "tools/servers/local_servers.h"

namespace Servers {

void StartAllServices(LocalServers& servers) {
  servers.Secret("textKey", 32);
  servers.Start<EntryPoint>(servers.Start<Cdn>());
}

}  // namespace Servers
