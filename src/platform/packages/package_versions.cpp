// A package's start, its versions and its downloaders. Loading is in package_loads.cpp.
#include <algorithm>
#include <limits>

#include "platform/base/clock.h"
#include "platform/base/files.h"
#include "platform/base/paths.h"
#include "platform/base/text.h"
#include "platform/net/web_request.h"
#include "platform/packages/bundle_source.h"
#include "platform/packages/package.h"
#include "platform/packages/package_store.h"
#include "platform/scene/content.h"
#include "platform/scene/waits.h"

namespace Engine {
namespace {

constexpr int32_t kAddresses = 2;

using Accept = std::function<void(const std::vector<Bytes>& files)>;
using Requests = std::vector<std::shared_ptr<WebRequest>>;

Requests SendAll(const PackageStore& store, const std::vector<std::string>& names, const std::string& query,
                 int32_t address, float timeout) {
  Requests requests;
  for (const std::string& name : names) {
    const auto request = requests.emplace_back(WebRequest::Get(store.RemoteUrl(name, address) + query));
    request->timeout = timeout;
    request->remote_only = true;
    request->Send();
  }
  return requests;
}

std::vector<Bytes> TakeFiles(const Requests& requests) {
  std::vector<Bytes> files;
  for (const auto& request : requests) {
    if (!request->Ok()) throw IoError(request->ErrorText());
    files.push_back(request->Data());
  }
  return files;
}

// Fetches small files that belong together from one address. The other is asked too when that has failed, or when half
// the time has not brought half of them. The first files that `accept` takes count.
Task<> FetchTogether(std::shared_ptr<PackageStore> store, std::vector<std::string> names, std::string query,
                     float timeout, Accept accept) {
  const auto is_late = [](const auto& request) { return request->DownloadProgress() < 0.5f; };
  const auto is_done = [](const auto& request) { return request->IsDone(); };
  const double deadline = timeout > 0 ? Clock::RealSeconds() + timeout : std::numeric_limits<double>::infinity();
  std::vector<Requests> running;
  std::vector<std::string> failures;
  for (int32_t asked = 0;; co_await NextFrame()) {
    for (size_t i = running.size(); i-- > 0;) {
      if (!std::ranges::all_of(running[i], is_done)) continue;
      try {
        accept(TakeFiles(running[i]));
        co_return;
      } catch (const Error& error) {
        failures.push_back(error.Message());
        running.erase(running.begin() + static_cast<ptrdiff_t>(i));
      }
    }
    const auto left = static_cast<float>(deadline - Clock::RealSeconds());
    const bool needs_another = running.empty() || (left <= timeout / 2 && std::ranges::any_of(running[0], is_late));
    if (needs_another && asked < kAddresses && left > 0)
      running.push_back(SendAll(*store, names, query, asked++, timeout > 0 ? left : 0));
    if (running.empty()) break;
  }
  throw IoError(Format("cannot fetch {0}: {1}", names.front(), Text::Join("; from the fallback: ", failures)));
}

Task<std::shared_ptr<const Manifest>> ObtainManifest(std::shared_ptr<PackageStore> store, std::string version,
                                                     float timeout) {
  std::shared_ptr<const Manifest> manifest = store->FindManifest(version);
  if (!manifest) {
    std::vector names = {PackageFiles::ManifestFileName(store->PackageName(), version),
                         PackageFiles::HashFileName(store->PackageName(), version)};
    co_await FetchTogether(store, std::move(names), "", timeout, [&](const std::vector<Bytes>& files) {
      manifest = store->AdmitManifest(version, files[0], files[1]);
    });
  }
  co_return manifest;
}

}  // namespace

const Manifest& VersionPreparation::Prepared() const {
  if (!manifest_) throw InvalidOperationError("the version has not been prepared");
  return *manifest_;
}

std::shared_ptr<Downloader> VersionPreparation::CreateDownloader(DownloadLimits limits) const {
  return std::make_shared<Downloader>(store_, Prepared().AllBundles(), Downloader::Source::Remote, limits);
}

std::shared_ptr<PackageOperation> VersionPreparation::Flush() const {
  const std::vector<Bundle> bundles = Prepared().AllBundles();
  const auto operation = std::make_shared<PackageOperation>();
  operation->Run(store_->SyncCached(bundles));
  return operation;
}

Package::Package(std::string name) : name_(std::move(name)) { PackageFiles::CheckName(name_); }
Package::~Package() = default;

std::shared_ptr<PackageOperation> Package::Initialize(PackageOptions options) {
  const auto operation = std::make_shared<PackageOperation>();
  operation->Run(Open(std::move(options)));
  initialize_status_ = store_ ? PackageStatus::Succeeded : PackageStatus::Failed;
  return operation;
}

Task<> Package::Open(PackageOptions options) {
  if (store_) throw InvalidOperationError(Format("the package {0} is initialised already", name_));
  store_ = std::make_shared<PackageStore>(name_, std::move(options));
  co_return;
}

std::shared_ptr<VersionRequest> Package::RequestVersion(bool append_time_stamp, float timeout) {
  const auto request = std::make_shared<VersionRequest>();
  request->Run(ReadVersion(request, append_time_stamp, timeout));
  return request;
}

Task<> Package::ReadVersion(std::shared_ptr<VersionRequest> request, bool append_time_stamp, float timeout) {
  const Accept accept = [&](const std::vector<Bytes>& files) {
    PackageFiles::CheckName(Text::Trim(files[0]));
    request->version_ = Text::Trim(files[0]);
  };
  const std::vector marker = {PackageFiles::VersionFileName(name_)};
  if (Store()->Mode() == PlayMode::Host) {
    const std::string query = append_time_stamp ? Format("?t={0}", Clock::UnixMilliseconds()) : "";
    co_await FetchTogether(store_, marker, query, timeout, accept);
  } else {
    accept({store_->Mode() == PlayMode::Offline ? Files::Read(Paths::Combine(store_->Folder(), marker[0])) : "Loose"});
  }
}

std::shared_ptr<PackageOperation> Package::UpdateManifest(std::string version, float timeout) {
  const auto operation = std::make_shared<PackageOperation>();
  operation->Run(Activate(std::move(version), timeout));
  return operation;
}

Task<> Package::Activate(std::string version, float timeout) {
  if (manifest_ && manifest_->version == version) co_return;
  manifest_ = co_await ObtainManifest(Store(), version, timeout);
  loaded_.clear();
  ContentLibrary& library = *libraries_.emplace_back(std::make_unique<ContentLibrary>());
  if (store_->Mode() == PlayMode::LooseFiles) {
    library.Mount(std::make_shared<FolderSource>(store_->Folder()));
  } else {
    library.Mount(std::make_shared<BundleSource>(store_, manifest_));
  }
}

std::shared_ptr<VersionPreparation> Package::PrepareVersion(std::string version, float timeout) {
  const auto preparation = std::make_shared<VersionPreparation>();
  preparation->Run(Prepare(preparation, std::move(version), timeout));
  return preparation;
}

Task<> Package::Prepare(std::shared_ptr<VersionPreparation> preparation, std::string version, float timeout) {
  const auto manifest = co_await ObtainManifest(Store(), version, timeout);
  co_await store_->CheckCached(manifest->AllBundles());
  preparation->store_ = store_;
  preparation->manifest_ = manifest;
}

std::string Package::ActiveVersion() const { return manifest_ ? manifest_->version : ""; }

const std::shared_ptr<PackageStore>& Package::Store() const {
  if (!store_) throw InvalidOperationError(Format("the package {0} is not initialised", name_));
  return store_;
}

const Manifest& Package::Active() const {
  if (!manifest_) throw InvalidOperationError(Format("the package {0} has no active version", name_));
  return *manifest_;
}

bool Package::IsLocationValid(std::string_view location) const {
  return manifest_ && !manifest_->FilesAt(location).empty();
}

bool Package::NeedsDownload(std::string_view location) const {
  return manifest_ && std::ranges::any_of(manifest_->BundlesFor(location),
                                          [&](const Bundle& bundle) { return store_->NeedsDownload(bundle); });
}

bool Package::LacksRequiredBundles(std::string_view script) const {
  return std::ranges::any_of(Active().RequiredBundles(script),
                             [&](const Bundle& bundle) { return store_->NeedsDownload(bundle); });
}

bool Package::CheckFolder(std::string_view folder) const {
  const std::string prefix = Format("{0}/", folder);
  bool sound = true;
  for (const Bundle& bundle : Active().bundles) {
    if (bundle.name != folder && !bundle.name.starts_with(prefix)) continue;
    store_->Check(bundle);
    if (!bundle.on_demand && store_->NeedsDownload(bundle)) sound = false;
  }
  return sound;
}

std::shared_ptr<Downloader> Package::CreateDownloader(DownloadLimits limits) const {
  return std::make_shared<Downloader>(store_, Active().AllBundles(), Downloader::Source::Remote, limits);
}

std::shared_ptr<Downloader> Package::CreateRequiredDownloader(std::string_view script, DownloadLimits limits) const {
  return CreateDownloaderOfMissing(Active().RequiredBundles(script), limits);
}

std::shared_ptr<Downloader> Package::CreateDownloaderOfMissing(std::vector<Bundle> bundles,
                                                               DownloadLimits limits) const {
  std::erase_if(bundles, [&](const Bundle& bundle) { return !store_->NeedsDownload(bundle); });
  return std::make_shared<Downloader>(store_, std::move(bundles), Downloader::Source::Remote, limits);
}

std::shared_ptr<Downloader> Package::CreateTagDownloader(const std::vector<std::string>& tags,
                                                         DownloadLimits limits) const {
  return std::make_shared<Downloader>(store_, Active().BundlesTagged(tags), Downloader::Source::Remote, limits);
}

std::shared_ptr<Downloader> Package::CreateLocationDownloader(std::string_view location, DownloadLimits limits) const {
  return std::make_shared<Downloader>(store_, Active().BundlesFor(location), Downloader::Source::Remote, limits);
}

std::shared_ptr<Downloader> Package::CreateUnpacker(const std::vector<std::string>& tags, DownloadLimits limits) const {
  return std::make_shared<Downloader>(store_, Active().BundlesTagged(tags), Downloader::Source::BuiltIn, limits);
}

}  // namespace Engine
