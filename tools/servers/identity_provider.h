// An OAuth provider for development, on the host "identity". It asks for no password: whoever opens its authorization
// page is sent straight back, signed in as "designer" or as the query's "login_hint".
#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "tools/servers/host.h"
#include "tools/servers/local_servers.h"

namespace Servers {

class IdentityProvider {
 public:
  explicit IdentityProvider(LocalServers& servers);

  // For the services that take authorization codes: whose it is. Nothing for a code that this provider did not give.
  static std::optional<std::string> AccountOf(LocalServers& servers, std::string_view code);
  static std::string CodeFor(LocalServers& servers, std::string_view account);
};

}  // namespace Servers
