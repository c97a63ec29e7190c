/*
 * Answers experiment requests with the text of one JSON file, provided that the token in the body
 * is fresh. Publish replaces that file, and Receive reads it anew for each request, so a change
 * shows in the next reply without a restart.
 */
#include "tools/servers/platform_config.h"

#include "core/kit/quasi/crypto_utility.h"
#include "platform/base/clock.h"
#include "platform/base/files.h"
#include "platform/base/json.h"
#include "platform/base/numbers.h"
#include "tools/servers/replies.h"

namespace Servers {

using namespace Engine;

PlatformConfig::PlatformConfig(LocalServers& servers)
    : secret_(servers.Secret("platformConfig")),
      file_(servers.DataPath("platform_config.json")),
      main_(servers.GetHost("abTest")) {
  // Only for a new data folder, so that an edited file outlives a restart.
  if (!Files::Exists(file_)) Publish(R"({"variant_list": []})");
  for (Host* host : {&main_, &servers.GetHost("abTestCdn")}) {
    host->Post(kPath, [this](const Request& request) { return Receive(request); });
  }
}

void PlatformConfig::Publish(std::string_view text) const { Files::Write(file_, text, {.durable = false}); }

Reply PlatformConfig::Receive(const Request& request) const {
  const Json body = ParseJson(request.body);
  if (!IsFresh(RequiredMember<std::string>(body, "token")))
    return JsonReply({{"code", 401}, {"message", "invalid token"}});
  return {200, Files::Read(file_), {{"Content-Type", "application/json"}}};
}

bool PlatformConfig::IsFresh(std::string_view token) const {
  constexpr int64_t kToleranceSeconds = 300;
  try {
    const auto time = Parse<int64_t>(LumoKit::Quasi::CryptoUtility::ReadAesToken(token, secret_));
    // Both ends count: at second 1000, times from 700 to 1300 pass and 699 does not.
    return time >= Clock::UnixSeconds() - kToleranceSeconds && time <= Clock::UnixSeconds() + kToleranceSeconds;
  } catch (const Error&) {
    // A token that cannot be decrypted or holds no number is treated like a stale one.
    return false;
  }
}

}  // namespace Servers
