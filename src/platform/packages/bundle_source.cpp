#include "platform/packages/bundle_source.h"

#include "platform/base/checked.h"
#include "platform/base/files.h"
#include "platform/base/paths.h"
#include "platform/base/text.h"
#include "platform/packages/package_store.h"

namespace Engine {

BundleSource::BundleSource(std::shared_ptr<PackageStore> store, std::shared_ptr<const Manifest> manifest)
    : store_(std::move(store)), manifest_(std::move(manifest)) {}

std::shared_ptr<BundleSource> BundleSource::BuiltIn(const std::string& package) {
  const auto store = std::make_shared<PackageStore>(package, PackageOptions{.mode = PlayMode::Offline});
  const auto version = Files::TryRead(Paths::Combine(store->Folder(), PackageFiles::VersionFileName(package)));
  if (!version) throw FileNotFoundError(Format("there is no package in \"{0}\"; lumo-pack makes one", store->Folder()));
  return std::make_shared<BundleSource>(store, store->FindManifest(*version));
}

bool BundleSource::Contains(std::string_view path) const { return manifest_->FindFile(path) != nullptr; }

Bytes BundleSource::Read(std::string_view path) const {
  const PackedFile& file = Deref(manifest_->FindFile(path), path);
  return store_->Read(manifest_->bundles[file.bundle], file);
}

std::function<Bytes()> BundleSource::Reader(std::string_view path) const {
  const PackedFile& file = Deref(manifest_->FindFile(path), path);
  return store_->Reader(manifest_->bundles[file.bundle], file);
}

}  // namespace Engine
