// Turns a content folder into one version of a package. docs/packages.md describes the rules file and the output.
//
// The same content always gives the same bytes, and a bundle is named by its bytes alone, so an update consists of the
// bundles whose folders have changed.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "platform/packages/manifest.h"

namespace Pack {

// The game's own.
inline constexpr std::string_view kDefaultPackage = "Default";

struct Options {
  std::string content;
  std::string out;
  std::string version;
  std::string package{kDefaultPackage};
  // To build into the application: leaves out the on-demand bundles, and removes those of other versions from `out`.
  bool ship = false;
};

struct Result {
  Engine::Manifest manifest;
  // Of the bundles that were not in `out` already.
  int32_t new_bundles = 0;
  int64_t new_bytes = 0;
};

// Raises an error, with `out` untouched, for a fault in the content, which it names, and for a version that would not
// reach the players or would not start.
Result PackContent(const Options& options);

}  // namespace Pack
