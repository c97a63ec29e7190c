/*
 * Holds what the local services share: their hosts, data folder, secrets and one tree of settings.
 * Making a host or a secret also records it in that tree, so Settings is complete only after the
 * services have started. The mutex is recursive because these methods call each other, and service
 * constructors call them, with it already held.
 */
#include "tools/servers/local_servers.h"

#include "platform/base/digest.h"
#include "platform/base/files.h"
#include "platform/base/json.h"
#include "platform/base/numbers.h"
#include "platform/base/paths.h"
#include "platform/base/text.h"

namespace Servers {

using namespace Engine;

LocalServers::LocalServers(std::string_view data_directory)
    : data_directory_(Paths::Absolute(data_directory)), settings_(std::make_unique<Json>()) {
  SetSetting("production", false);
}

// First no handler may run any more; then the services go, which may still use their hosts.
LocalServers::~LocalServers() {
  for (const auto& [name, host] : hosts_) host->SetDown(true);
  while (!services_.empty()) services_.pop_back();
}

Host& LocalServers::GetHost(std::string_view name) {
  const auto lock = Lock();
  if (const auto* known = hosts_.TryGet(name)) return **known;
  Host& host = *hosts_.Add(name, std::make_unique<Host>(mutex_, FormerPort(name)));
  KeepPort(name, host.Port());
  SetSetting(Format("hosts.{0}", name), host.Origin());
  return host;
}

uint16_t LocalServers::FormerPort(std::string_view name) const {
  // A missing file and a text that does not parse both end as 0.
  return TryParse<uint16_t>(Files::TryRead(DataPath(Format("ports/{0}", name))).value_or("")).value_or(0);
}

void LocalServers::KeepPort(std::string_view name, uint16_t port) const {
  Files::Write(DataPath(Format("ports/{0}", name)), ToText(port), {.durable = false});
}

std::string LocalServers::Secret(std::string_view name, size_t length) {
  const auto lock = Lock();
  const std::string file = DataPath(Format("secrets/{0}", name));
  // Two hex digits come from each byte, so length 16 takes 8 random bytes. The length counts only
  // when the file is first made.
  if (!Files::Exists(file)) Files::Write(file, Text::ToHex(SecureRandomBytes(length / 2)), {.owner_only = true});
  const std::string secret = Files::Read(file);
  SetSetting(Format("secrets.{0}", name), secret);
  return secret;
}

void LocalServers::SetSetting(std::string_view key, const Json& value) {
  const auto lock = Lock();
  Json* setting = settings_.get();
  // Walks down one level per step: "s3.bucket" and "s3.region" become two members of one "s3"
  // object.
  for (const std::string& step : Text::Split(key, ".")) setting = &(*setting)[step];
  *setting = value;
}

std::string LocalServers::Settings() const {
  const auto lock = Lock();
  return DumpJson(*settings_, 2) + "\n";
}

void LocalServers::WriteSettings(std::string_view path) const { Files::Write(path, Settings(), {.owner_only = true}); }

std::string LocalServers::DataPath(std::string_view relative) const { return Paths::Inside(data_directory_, relative); }

}  // namespace Servers
