// The build record: "BuildInfos.json" among the built-in resources, with these members.
#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "platform/scene/asset.h"

namespace Match3 {

struct BuildInfos final : Engine::Asset {
  bool production = false;
  bool cheat = false;                    // Allows the debug console.
  int64_t buildTime = 0;                 // Unix seconds.
  std::optional<std::string> buildCode;  // The version of the built-in asset package.
  std::optional<std::string> buildHash;
  std::optional<std::string> gameServer;  // The request endpoint outside production.
};

}  // namespace Match3
