// One version of a package as a source of content.
#pragma once

#include <memory>
#include <string>

#include "platform/scene/content.h"

namespace Engine {

class PackageStore;
struct Manifest;

class BundleSource final : public ContentSource {
 public:
  BundleSource(std::shared_ptr<PackageStore> store, std::shared_ptr<const Manifest> manifest);

  // The version that ships with the application, whatever has been downloaded since. Raises an error when there is
  // none.
  static std::shared_ptr<BundleSource> BuiltIn(const std::string& package);

  bool Contains(std::string_view path) const override;
  Bytes Read(std::string_view path) const override;
  std::function<Bytes()> Reader(std::string_view path) const override;

 private:
  std::shared_ptr<PackageStore> store_;
  std::shared_ptr<const Manifest> manifest_;
};

}  // namespace Engine
