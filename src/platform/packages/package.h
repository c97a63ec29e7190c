// A named body of content that comes in versions, of which one is active. Main thread only.
//
//   co_await package->Initialize({.mode = PlayMode::Host, .remote = remote});
//   co_await package->UpdateManifest("100");
//   const auto handle = package->LoadAssetSync("ui/home", ClassType<SceneObject>());
//
// Loads and downloaders need an active version, and raise InvalidOperationError without one.
#pragma once

#include <map>
#include <memory>
#include <optional>
#include <string>
#include <tuple>
#include <vector>

#include "platform/packages/asset_handle.h"
#include "platform/packages/downloader.h"
#include "platform/packages/package_options.h"
#include "platform/scene/content.h"
#include "platform/scene/scene_manager.h"

namespace Engine {

class VersionRequest final : public PackageOperation {
 public:
  const std::string& Version() const { return version_; }

 private:
  friend class Package;

  std::string version_;
};

// Has a version's manifest at hand, in the cache if it was fetched, without making it active. Those of the version's
// bundles that were cached already have been checked, and the damaged ones discarded.
class VersionPreparation final : public PackageOperation {
 public:
  // Both raise InvalidOperationError unless it has succeeded.
  // For all that the version needs and this device lacks.
  std::shared_ptr<Downloader> CreateDownloader(DownloadLimits limits) const;
  // Ends when the version's cached bundles would survive a power cut. The frames go on meanwhile.
  std::shared_ptr<PackageOperation> Flush() const;

 private:
  friend class Package;

  const Manifest& Prepared() const;

  std::shared_ptr<PackageStore> store_;
  std::shared_ptr<const Manifest> manifest_;
};

class Package : public std::enable_shared_from_this<Package> {
 public:
  static constexpr float kDefaultTimeout = 60;

  // See AssetManager::CreatePackage.
  explicit Package(std::string name);
  ~Package();

  const std::string& Name() const { return name_; }

  // Fails when it has succeeded before.
  std::shared_ptr<PackageOperation> Initialize(PackageOptions options);
  PackageStatus InitializeStatus() const { return initialize_status_; }

  // Versions. A time-out is in real seconds, and is shared between the main and the fallback address. With 0 there is
  // none, and the fallback is asked once the main address has failed.

  // Reads the version marker of the server in host mode, else the built-in one. Loose files are of version "Loose".
  std::shared_ptr<VersionRequest> RequestVersion(bool append_time_stamp = true, float timeout = kDefaultTimeout);
  // Makes the version active. What is loaded stays with those who hold it; later loads read the new version.
  std::shared_ptr<PackageOperation> UpdateManifest(std::string version, float timeout = kDefaultTimeout);
  std::shared_ptr<VersionPreparation> PrepareVersion(std::string version, float timeout = kDefaultTimeout);
  // Empty while there is none.
  std::string ActiveVersion() const;

  // Both are false while there is no active version.
  bool IsLocationValid(std::string_view location) const;
  // Whether its bundle, or one that it depends on, is neither built in nor cached. Only ever true in host mode.
  bool NeedsDownload(std::string_view location) const;

  // The same question for a script. It does not say what it will load, so it depends on all that is not on demand.
  bool LacksRequiredBundles(std::string_view script) const;
  // Reads the bundles of a content folder, and of those below it, now rather than at their first use. One that is
  // damaged needs a download from then on. Gives whether all that are not on demand are sound.
  bool CheckFolder(std::string_view folder) const;

  std::shared_ptr<Downloader> CreateDownloader(DownloadLimits limits) const;
  // Alone among these it does not check what is cached, since a start waits for it.
  std::shared_ptr<Downloader> CreateRequiredDownloader(std::string_view script, DownloadLimits limits) const;
  std::shared_ptr<Downloader> CreateTagDownloader(const std::vector<std::string>& tags, DownloadLimits limits) const;
  // With the location's dependencies.
  std::shared_ptr<Downloader> CreateLocationDownloader(std::string_view location, DownloadLimits limits) const;
  // Copies the built-in bundles that have one of these tags into the cache.
  std::shared_ptr<Downloader> CreateUnpacker(const std::vector<std::string>& tags, DownloadLimits limits) const;

  // Loads, of locations and types as ContentLibrary takes them. A failure is in the handle, and is logged: as a warning
  // when the asset is not there, as an error when it is bad. The asynchronous forms download what they need and end in
  // a later frame, unless the asset is loaded already.
  std::shared_ptr<AssetHandle> LoadAssetSync(std::string location, const Type& type);
  std::shared_ptr<AssetHandle> LoadAssetAsync(std::string location, const Type& type);
  // The parts of one asset that are of this type, such as an atlas's sprites.
  std::shared_ptr<AssetHandle> LoadSubAssetsSync(std::string location, const Type& type);
  std::shared_ptr<AssetHandle> LoadSubAssetsAsync(std::string location, const Type& type);
  std::shared_ptr<AssetHandle> LoadSceneAsync(std::string location, LoadSceneMode mode);
  // The active version's content, for code that takes a library. Its loads are not counted, and raise their errors.
  ContentLibrary& Library() const;

  // Releases every handle, and forgets every asset and template. Loads fail until the next frame. It ends when no
  // thread works for an earlier load any more.
  std::shared_ptr<PackageOperation> UnloadAllAssets();

 private:
  enum class LoadKind { Whole, Parts };
  using LoadKey = std::tuple<std::string, const Type*, LoadKind>;

  Task<> Open(PackageOptions options);
  Task<> ReadVersion(std::shared_ptr<VersionRequest> request, bool append_time_stamp, float timeout);
  Task<> Activate(std::string version, float timeout);
  Task<> Prepare(std::shared_ptr<VersionPreparation> preparation, std::string version, float timeout);
  const std::shared_ptr<PackageStore>& Store() const;
  const Manifest& Active() const;
  // Leaves the cached bundles among them to be checked at their first use.
  std::shared_ptr<Downloader> CreateDownloaderOfMissing(std::vector<Bundle> bundles, DownloadLimits limits) const;

  std::shared_ptr<AssetHandle> StartLoad(LoadKey key, bool later);
  std::shared_ptr<AssetHandle> NewHandle(std::string location);
  Task<> Load(std::shared_ptr<AssetHandle> handle, LoadKey key, bool later);
  Task<> LoadScene(std::shared_ptr<AssetHandle> handle, LoadSceneMode mode);
  bool IsLoaded(const LoadKey& key) const;
  // Waits for what an asynchronous load can have done before its import, and for its turn. The import finds the decoded
  // assets as long as the caller holds them.
  Task<ContentLibrary::DecodedAssets> ReadAhead(std::string location, const Type* type);
  Task<> MakeLocal(std::string location, bool may_wait);
  void Track(const std::shared_ptr<AssetHandle>& handle, Task<> work);
  LoadedAsset Import(const LoadKey& key) const;
  Task<> FreeReleased();
  Task<> Unload();

  std::string name_;
  PackageStatus initialize_status_ = PackageStatus::None;
  std::shared_ptr<PackageStore> store_;
  std::shared_ptr<const Manifest> manifest_;
  // One for each version that has been active, the present one last: templates of earlier ones may still be in use.
  std::vector<std::unique_ptr<ContentLibrary>> libraries_;
  std::map<LoadKey, std::shared_ptr<LoadedAsset>> loaded_;
  std::vector<std::shared_ptr<AssetHandle>> pending_;
  TaskHandle freeing_;
  int32_t unloads_running_ = 0;
};

}  // namespace Engine
