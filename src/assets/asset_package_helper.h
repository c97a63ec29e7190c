// Where the asset manager keeps its files. The host uses the mobile cache root on every platform; the others serve
// tools.
#pragma once

#include <string>
#include <string_view>

namespace Assets::PackageExtension {

class AssetPackageHelper {
 public:
  static std::string DefaultFolderName();
  static std::string GetMobileCacheRoot();
  static std::string GetDefaultCacheRoot() { return GetMobileCacheRoot(); }
  static std::string GetStandaloneMacCacheRoot() { return GetMobileCacheRoot(); }
  static std::string GetStandaloneWinCacheRoot() { return GetStandaloneLinuxCacheRoot(); }
  static std::string GetStandaloneLinuxCacheRoot();
  static std::string GetEditorCacheRoot();
  // Holds a folder for each built-in package.
  static std::string GetShippedRoot();
  // Of the cache: it holds the version markers, hash files and manifests.
  static std::string ManifestFolder();

  // The address under which a request reads a file of the application.
  static std::string ToPackageUrl(std::string_view path);
  static std::string WithForwardSlashes(std::string_view path);
};

}  // namespace Assets::PackageExtension
