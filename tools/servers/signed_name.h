// An account's name with a signature of it, as a token or a code that can be checked without any record.
#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "platform/base/digest.h"
#include "platform/base/text.h"

namespace Servers {

inline std::string SignName(std::string_view secret, std::string_view name) {
  return Engine::Text::PercentEncode(name) + ":" + Engine::Text::ToHex(Engine::HmacSha256(secret, name));
}

// Nothing for a text that was not signed with this secret.
inline std::optional<std::string> NameOfSigned(std::string_view secret, std::string_view text) {
  std::string name = Engine::Text::PercentDecode(Engine::Text::SplitOnce(text, ":").first);
  if (!Engine::SecretsEqual(text, SignName(secret, name))) return std::nullopt;
  return name;
}

}  // namespace Servers
