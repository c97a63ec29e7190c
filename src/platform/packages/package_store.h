// A package's files on this device: those built into the application, and the cache.
//
// Nothing enters the cache unverified or half written. A bundle is checked once more before its first use in a process,
// since a disk may lose what it was given; one that fails then counts as absent, and can be downloaded again.
#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "platform/base/bytes.h"
#include "platform/base/ordered_map.h"
#include "platform/packages/manifest.h"
#include "platform/packages/package_options.h"
#include "platform/scene/background.h"
#include "platform/scene/task.h"

namespace Engine {

class DownloadHandler;
struct BundleTransfer;

class PackageStore : public std::enable_shared_from_this<PackageStore> {
 public:
  // Raises an error when the options do not suit their mode.
  PackageStore(std::string package, PackageOptions options);

  const std::string& PackageName() const { return package_; }
  PlayMode Mode() const { return options_.mode; }
  const std::string& Folder() const { return options_.folder; }
  // Attempts go to the main and the fallback address by turns. Host mode only.
  std::string RemoteUrl(const std::string& file_name, int32_t attempt) const;

  // The built-in manifest of this version, or else the cached one. Failing that, null in host mode, where it can be
  // fetched, and an error otherwise.
  std::shared_ptr<const Manifest> FindManifest(const std::string& version) const;
  // Checks a fetched manifest and keeps it in the cache.
  std::shared_ptr<const Manifest> AdmitManifest(const std::string& version, std::string_view text,
                                                std::string_view hash_file) const;

  std::string BuiltInPath(const Bundle& bundle) const;
  bool IsBuiltIn(const Bundle& bundle) const;
  bool IsCached(const Bundle& bundle) const;
  bool NeedsDownload(const Bundle& bundle) const;
  // Takes a reply into the cache, if it is exactly this bundle, which has thereby been checked.
  std::shared_ptr<DownloadHandler> MakeReceiver(const Bundle& bundle);
  // Where the package's downloaders find each other's transfers.
  std::weak_ptr<BundleTransfer>& LatestTransfer(const Bundle& bundle) { return transfers_[bundle.hash]; }

  // Ends when the disk has those of the bundles that are in the cache.
  Task<> SyncCached(std::vector<Bundle> bundles) const;

  // The questions above go by a file's size until its bundle has been checked. These two check ahead of the first use:
  // one bundle at once and anew, or the cached copies of many while the frames go on.
  void Check(const Bundle& bundle);
  Task<> CheckCached(std::vector<Bundle> bundles);
  // The same, on other threads, for the large ones that a load is about to use.
  Task<> CheckAhead(std::vector<Bundle> bundles);
  // Of the copies that were found sound, those that have gone since.
  void ForgetVanished();

  // Raises IoError when there is no sound copy of the bundle.
  Bytes Read(const Bundle& bundle, const PackedFile& file);
  // The same, with the reading left to the function that it gives, which any thread may call.
  std::function<Bytes()> Reader(const Bundle& bundle, const PackedFile& file);

 private:
  std::string ManifestFolder() const;
  std::string BundleFolder() const;
  std::string CachedPath(const Bundle& bundle) const;
  bool IsPresent(const Bundle& bundle, const std::string& path) const;
  void CheckNames(const Manifest& manifest, const std::string& version) const;
  std::shared_ptr<const Manifest> ReadManifest(const std::string& folder, const std::string& version) const;
  std::shared_ptr<const Manifest> ListLooseFiles(const std::string& version) const;
  const std::string& SoundPath(const Bundle& bundle);
  std::string FindSoundCopy(const Bundle& bundle);
  void DiscardCached(const Bundle& bundle);

  std::string package_;
  PackageOptions options_;
  OrderedMap<std::string, std::string> sound_paths_;                  // By hash.
  OrderedSet<std::string> damaged_paths_;                             // Of the files that cannot be deleted.
  OrderedMap<std::string, std::weak_ptr<BundleTransfer>> transfers_;  // By hash.
  OrderedMap<std::string, std::weak_ptr<BackgroundWork<std::string>>> checks_;
};

}  // namespace Engine
