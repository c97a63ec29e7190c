// The world's packages, by name. Until Initialize, whatever would give or make a package raises InvalidOperationError,
// but for TryGetPackage. Main thread only.
#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "platform/packages/package.h"

namespace Engine {

class AssetManager {
 public:
  static void Initialize();
  static bool IsInitialized();

  // Raises ArgumentError for a name that is taken.
  static std::shared_ptr<Package> CreatePackage(std::string name);
  // Both give null for an unknown name; the first logs an error then.
  static std::shared_ptr<Package> GetPackage(std::string_view name);
  static std::shared_ptr<Package> TryGetPackage(std::string_view name);

  static void SetDefaultPackage(std::shared_ptr<Package> package);
  // Raises InvalidOperationError when there is none.
  static Package& DefaultPackage();
};

}  // namespace Engine
