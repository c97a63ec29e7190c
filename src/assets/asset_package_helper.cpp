/*
 * Puts together the folder paths of the asset manager and the addresses for its files. The
 * functions only build text: none of them checks that a folder exists or creates it, so that is
 * left to the caller.
 */
#include "assets/asset_package_helper.h"

#include "platform/base/device.h"
#include "platform/base/paths.h"
#include "platform/base/text.h"
#include "platform/packages/manifest.h"

namespace Assets::PackageExtension {

using namespace Engine;

std::string AssetPackageHelper::DefaultFolderName() { return std::string(PackageFiles::kDefaultFolderName); }

std::string AssetPackageHelper::GetMobileCacheRoot() {
  return Paths::Combine(Device::HomeDirectory(), DefaultFolderName());
}

std::string AssetPackageHelper::GetStandaloneLinuxCacheRoot() {
  return Paths::Combine(Device::ExecutableDirectory(), DefaultFolderName());
}

// Sits beside the executable's folder, not in it: for an executable in /a/bin the path begins with
// /a/SandBox.
std::string AssetPackageHelper::GetEditorCacheRoot() {
  return Paths::Combine(Paths::Directory(Device::ExecutableDirectory()), "SandBox", DefaultFolderName());
}

std::string AssetPackageHelper::GetShippedRoot() {
  return Paths::Combine(Device::ContentDirectory(), DefaultFolderName());
}

std::string AssetPackageHelper::ManifestFolder() {
  return Paths::Combine(GetMobileCacheRoot(), PackageFiles::kManifestFolderName);
}

std::string AssetPackageHelper::ToPackageUrl(std::string_view path) {
  constexpr std::string_view kScheme = "jar:file://";
  const std::string url = path.starts_with(kScheme) ? std::string(path) : Format("{0}{1}", kScheme, path);
  return Text::Replace(Text::Replace(Text::Replace(url, "+", "%2B"), "#", "%23"), "?", "%3F");
}

std::string AssetPackageHelper::WithForwardSlashes(std::string_view path) { return Text::Replace(path, "\\", "/"); }

}  // namespace Assets::PackageExtension
