#include "tools/servers/cdn.h"
#include "tools/servers/chat.h"
#include "tools/servers/entry_point.h"
#include "tools/servers/game.h"
#include "tools/servers/local_servers.h"
#include "tools/servers/platform_config.h"

namespace Servers {

void StartAllServices(LocalServers& servers) {
  servers.Secret("textKey", 32);
  servers.Start<EntryPoint>(servers.Start<Cdn>());
  servers.Start<Game>(servers.Start<Chat>());
  servers.Start<PlatformConfig>();
}

}  // namespace Servers
