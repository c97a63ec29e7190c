// One load from a package. The asset stays loaded until every handle to it has been released, or the package unloads
// everything: merely dropping a handle releases nothing.
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "platform/packages/package_operation.h"
#include "platform/reflect/value.h"

namespace Engine {

class Asset;

// What the handles of one location and type share.
struct LoadedAsset {
  Value object;
  std::vector<std::shared_ptr<Asset>> parts;
  int64_t handles = 0;
};

class AssetHandle final : public PackageOperation {
 public:
  explicit AssetHandle(std::string location) : location_(std::move(location)) {}

  const std::string& Location() const { return location_; }
  // The asset, the template's root or the scene. Nil before the load has succeeded, and after its release.
  Value AssetObject() const { return loaded_ ? loaded_->object : Value(); }
  // What a load of sub-assets found.
  std::vector<std::shared_ptr<Asset>> SubAssets() const;

  // A load that is still under way fails, and never calls back. A second release does nothing.
  void Release();

 private:
  friend class Package;

  std::string location_;
  std::shared_ptr<LoadedAsset> loaded_;
  Action<> on_last_release_;
};

}  // namespace Engine
