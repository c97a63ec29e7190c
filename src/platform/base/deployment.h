// The deployment's settings: hosts, secrets and switches, from one JSON file. Safe on any thread.
//
// A key is a dotted path, such as "hosts.game". An empty string counts as missing. What is missing raises
// MissingKeyError, naming the key, when it is asked for: a program that needs no server runs with no file.
#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <string_view>

#include "platform/base/json_fwd.h"

namespace Engine {

class Deployment {
 public:
  // Raises IoError or FormatError, and then keeps the former settings.
  static void Load(std::string_view path);

  static bool Production() { return Flag("production"); }
  // "hosts.<name>", with no final slash. It must be an https origin; http is allowed on loopback or outside production.
  static std::string Host(std::string_view name);
  static std::optional<std::string> TryHost(std::string_view name);
  // "secrets.<name>".
  static std::string Secret(std::string_view name);

  // These raise FormatError for a value of another type.
  static std::string String(std::string_view key);
  static std::optional<std::string> TryString(std::string_view key);
  static std::optional<int64_t> TryInteger(std::string_view key);
  static bool Flag(std::string_view key, bool fallback = false);

  // Replaces the settings with this JSON text for as long as it lives.
  class Override {
   public:
    explicit Override(std::string_view json = "{}");
    Override(const Override&) = delete;
    Override& operator=(const Override&) = delete;
    ~Override();

   private:
    std::shared_ptr<const Json> former_;
  };
};

}  // namespace Engine
