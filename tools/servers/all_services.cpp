/*
 * Starts the local services so that those needed by others come first: the inner Start of a nested
 * pair runs before the outer one, which receives its result. Thus Cdn precedes EntryPoint,
 * StaticFiles precedes JobService, and Chat precedes Game.
 */
#include "tools/servers/cdn.h"
#include "tools/servers/chat.h"
#include "tools/servers/chat_webhook.h"
#include "tools/servers/entry_point.h"
#include "tools/servers/game.h"
#include "tools/servers/identity_provider.h"
#include "tools/servers/job_service.h"
#include "tools/servers/level_server.h"
#include "tools/servers/local_servers.h"
#include "tools/servers/object_store.h"
#include "tools/servers/platform_config.h"
#include "tools/servers/progress_server.h"

namespace Servers {

void StartAllServices(LocalServers& servers) {
  // Set before the first Start, so that it is there for each service.
  servers.Secret("textKey", 32);
  servers.Start<EntryPoint>(servers.Start<Cdn>());
  servers.Start<IdentityProvider>();
  servers.Start<ObjectStore>();
  servers.Start<LevelServer>();
  servers.Start<ProgressServer>();
  servers.Start<JobService>(servers.Start<StaticFiles>());
  servers.Start<ChatWebhook>();
  servers.Start<Game>(servers.Start<Chat>());
  servers.Start<PlatformConfig>();
}

}  // namespace Servers
