/*
 * Turns the status file's JSON into a list of servers and picks the first whose version range
 * holds the app version.
 */
#include "assets/update/pharon.h"

#include "platform/base/errors.h"
#include "platform/base/json.h"

namespace Assets::AssetUpdate {
namespace {

using namespace Engine;

std::string Read(const Json& object, std::string_view name) {
  return OptionalMember<std::string>(object, name).value_or("");
}

}  // namespace

Pharon Pharon::Parse(std::string_view json) {
  const Json file = ParseJson(json, "the status file");
  Pharon pharon;
  if (const Json* meta = FindMember(file, "_meta_auto_gen_")) pharon.id = Read(*meta, "id");
  if (const Json* servers = FindMember(file, "servers")) {
    // Without the key the list stays empty and QueryServer finds nothing.
    if (!servers->is_array()) throw FormatError("the status file: \"servers\" is no array");
    for (const Json& server : *servers) {
      pharon.Servers.push_back({Read(server, "url"), Read(server, "version_min"), Read(server, "version_max")});
    }
  }
  return pharon;
}

const Pharon::Server* Pharon::QueryServer(const Version& app_version) const {
  for (const Server& server : Servers) {
    // The bounds are parsed here and not in Parse, so a malformed one shows only when its server
    // is reached. A maximum of 1.8 does not admit 1.8.0, which ranks above it.
    if (Version::Parse(server.version_min) <= app_version && app_version <= Version::Parse(server.version_max))
      return &server;
  }
  return nullptr;
}

}  // namespace Assets::AssetUpdate
