// Web addresses and their query strings.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

#include "platform/base/ordered_map.h"

namespace Engine {

// An absolute http or https address. The path and the query keep their escapes.
struct Url {
  std::string scheme;
  std::string host;
  uint16_t port = 0;
  std::string path;
  std::string query;

  // Nothing for any other scheme, so this is also the check for an address that came from outside.
  static std::optional<Url> TryParse(std::string_view text);

  bool IsLoopback() const;
  // The host, and the port unless it is the scheme's own: what the Host header says.
  std::string Authority() const;
};

using QueryParameters = OrderedMap<std::string, std::string>;

// "a=1&b=two%20words". When read, "+" is a space too, and of a repeated name the first counts.
std::string BuildQuery(const QueryParameters& parameters);
QueryParameters ParseQuery(std::string_view query);

// Escapes only what cannot stand in an address at all, such as spaces and non-ASCII letters.
std::string EscapeUrl(std::string_view url);
// The path of a "file://" or "jar:file://" address.
std::optional<std::string> LocalPathOf(std::string_view url);

}  // namespace Engine
