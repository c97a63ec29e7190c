#include "tools/servers/identity_provider.h"

#include "platform/base/errors.h"
#include "platform/base/json.h"
#include "tools/servers/replies.h"
#include "tools/servers/signed_name.h"

namespace Servers {

using namespace Engine;

namespace {

constexpr std::string_view kClientId = "lumo-editor";

Reply Authorize(LocalServers& servers, const QueryParameters& query) {
  const std::string redirect = query.GetOr("redirect_uri");
  const auto url = Url::TryParse(redirect);
  if (!url || !url->IsLoopback()) throw ArgumentError("redirect_uri must be a loopback address");

  QueryParameters answer = {{"state", query.GetOr("state")}};
  if (query.GetOr("client_id") == kClientId && query.GetOr("response_type") == "code") {
    answer["code"] = IdentityProvider::CodeFor(servers, query.GetOr("login_hint", "designer"));
  } else {
    answer["error"] = "unauthorized_client";
  }
  return Redirect(redirect + "?" + BuildQuery(answer));
}

}  // namespace

IdentityProvider::IdentityProvider(LocalServers& servers) {
  Host& host = servers.GetHost("identity");
  host.Get("/", [](const Request&) { return Reply{.body = "You may close this page."}; });
  host.Get("/authorize", [&servers](const Request& request) { return Authorize(servers, request.query); });
  servers.Secret("identity");
  servers.SetSetting("signIn.authorizationUri", host.Origin() + "/authorize");
  servers.SetSetting("signIn.homePage", host.Origin() + "/");
  servers.SetSetting("signIn.clientId", kClientId);
}

std::string IdentityProvider::CodeFor(LocalServers& servers, std::string_view account) {
  return SignName(servers.Secret("identity"), account);
}

std::optional<std::string> IdentityProvider::AccountOf(LocalServers& servers, std::string_view code) {
  return NameOfSigned(servers.Secret("identity"), code);
}

}  // namespace Servers
