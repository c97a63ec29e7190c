/*
 * Accepts signed PUT requests for one bucket and writes each body to a file named by its key. The
 * constructor publishes the bucket, region and keys as settings, so a client signs with the same
 * account that IsSigned checks against.
 */
#include "tools/servers/object_store.h"

#include "platform/base/digest.h"
#include "platform/base/files.h"
#include "platform/base/json.h"
#include "platform/base/paths.h"
#include "platform/base/regex.h"
#include "platform/base/text.h"

namespace Servers {

using namespace Engine;

namespace {

constexpr std::string_view kBucket = "levels";

}  // namespace

ObjectStore::ObjectStore(LocalServers& servers)
    : folder_(servers.DataPath("s3")), account_{servers.Secret("s3AccessId"), servers.Secret("s3SecretKey"), "local"} {
  servers.SetSetting("s3.bucket", kBucket);
  servers.SetSetting("s3.region", account_.region);
  const std::string prefix = Format("/{0}/", kBucket);
  servers.GetHost("s3").Route("PUT", prefix + "*", [this, prefix](const Request& request) -> Reply {
    if (!IsSigned(request)) return {.status = 403, .body = "<Error><Code>SignatureDoesNotMatch</Code></Error>"};
    // The key is what follows the prefix: "/levels/12/a.bin" is stored under "12/a.bin".
    Files::Write(PathOf(request.path.substr(prefix.size())), request.body);
    return {};
  });
}

std::string ObjectStore::PathOf(std::string_view key) const { return Paths::Inside(folder_, key); }

bool ObjectStore::IsSigned(const Request& request) const {
  static const Regex signed_names("SignedHeaders=([^,]+)");
  const std::string authorization = request.headers.Get("Authorization").value_or("");
  const auto names = signed_names.Match(authorization);
  // The body is compared with its hash header here, since the signing call below is given only the
  // method, target and headers.
  if (!names || request.headers.Get("X-Amz-Content-Sha256") != Text::ToHex(Sha256(request.body))) return false;

  HttpHeaders headers;
  // Signs again with just the headers that the client listed: "host;x-amz-date" gives two. One
  // that is listed but absent counts as empty.
  for (const std::string& name : Text::Split(names->Group(1), ";")) {
    headers.Set(name, request.headers.Get(name).value_or(""));
  }
  return SecretsEqual(authorization, SignStorageRequest(account_, request.method, request.target, headers));
}

}  // namespace Servers
