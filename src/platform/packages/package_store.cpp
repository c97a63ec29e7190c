/*
 * Finds a package's manifests and bundles among the built-in files and in the cache, and compares
 * a bundle's bytes with its hash before they are used. Reads go through SoundPath, which hashes a
 * copy at its first use and remembers it in sound_paths_; CheckCached and CheckAhead do that work
 * on other threads beforehand, and a finished download enters its path directly. Files in
 * damaged_paths_ count as absent, which is how a bad copy comes to need a download.
 */
#include "platform/packages/package_store.h"

#include <algorithm>
#include <future>
#include <map>
#include <stop_token>

#include "platform/base/checked.h"
#include "platform/base/delegate.h"
#include "platform/base/device.h"
#include "platform/base/digest.h"
#include "platform/base/files.h"
#include "platform/base/log.h"
#include "platform/base/numbers.h"
#include "platform/base/paths.h"
#include "platform/base/text.h"
#include "platform/net/handlers.h"
#include "platform/scene/waits.h"
#include "platform/scene/world.h"

namespace Engine {
namespace {

// A smaller one is checked before another thread has begun.
constexpr int64_t kLargeBundle = 1 << 20;

// It does not wait for the disk, which would stall the frame: VersionPreparation::Flush does that for a whole version.
class BundleReceiver final : public DownloadHandler {
 public:
  BundleReceiver(Bundle bundle, std::string path, Action<> received_soundly)
      : bundle_(std::move(bundle)),
        file_(std::move(path), {.durable = false}),
        received_soundly_(std::move(received_soundly)) {}

  void Receive(std::string_view piece) override {
    received_ += std::ssize(piece);
    // Tested before the piece is written, so a server cannot fill the disk: with a size of 1000,
    // pieces of 600 and 500 bytes raise at the second, and only 600 were passed on.
    if (received_ > bundle_.size) throw FormatError("the bundle is larger than the manifest says");
    digest_.Add(piece);
    file_.Receive(piece);
  }

  void Finish(const HttpResponse& response) override {
    // The digest is finished only if the length is right. A response that is itself a failure
    // skips the test and goes to the file handler as it is.
    if (response.Ok() && (received_ != bundle_.size || Text::ToHex(digest_.Finish()) != bundle_.hash)) {
      // The file handler gets an error in place of the good response, so that it does not take
      // these bytes for a complete file.
      file_.Finish({.result = WebResult::DataProcessingError});
      throw FormatError("the bundle does not match the manifest");
    }
    file_.Finish(response);
    // Comes last, because it records the path as sound and the file has to be in place by then.
    if (response.Ok()) received_soundly_();
  }

  bool GoesToFile() const override { return true; }

 private:
  Bundle bundle_;
  FileDownloadHandler file_;
  Sha256Stream digest_;
  int64_t received_ = 0;
  Action<> received_soundly_;
};

// The built-in manifest is read twice in each start, for the first scene and for the package, and may be a large one.
struct ManifestsInUse {
  // The key is the content of the hash file. The pointers are weak, so a manifest lives only as
  // long as somebody uses it, and is parsed again after that.
  std::map<Bytes, std::weak_ptr<const Manifest>> by_hash;
};

bool HasHashOf(const Bundle& bundle, const std::string& path) {
  Sha256Stream digest;
  // In pieces, so that a large bundle need not fit into memory as a whole.
  Files::ReadInPieces(path, [&](std::string_view piece) { digest.Add(piece); });
  return Text::ToHex(digest.Finish()) == bundle.hash;
}

// A cached file that cannot be read is as good as damaged.
bool IsSoundInCache(const Bundle& bundle, const std::string& path) try {
  return HasHashOf(bundle, path);
} catch (const OutOfResourcesError&) {
  // A shortage of resources says nothing about the file; taken for damage, it would cost a good
  // bundle.
  throw;
} catch (const IoError&) {
  return false;
}

template <class T>
Until Ready(const std::future<T>& work) {
  // A wait of zero seconds only asks for the state, so the frame is never blocked. The future is
  // held by reference and must outlive the wait; the callers keep it as a local of the waiting
  // task.
  return Until([&work] { return work.wait_for(std::chrono::seconds(0)) == std::future_status::ready; });
}

// They only waste room, so a failure here must not keep the game from starting.
void DeleteDrafts(const std::string& folder) try {
  for (const std::string& name : Files::List(folder)) {
    if (FileWriter::IsAbandonedDraft(name)) Files::Delete(Paths::Combine(folder, name));
  }
} catch (const IoError& error) {
  Log::Warning(error.Message());
}

}  // namespace

// Each mode needs more than the one before: loose files just an existing folder, offline mode the
// built-in folder or its default, host mode also remote services and a cache.
PackageStore::PackageStore(std::string package, PackageOptions options)
    : package_(std::move(package)), options_(std::move(options)) {
  using PackageFiles::kDefaultFolderName;
  if (Mode() == PlayMode::LooseFiles) {
    if (!Files::DirectoryExists(Folder()))
      throw FileNotFoundError(Format("there is no content folder \"{0}\"", Folder()));
    return;
  }
  if (Folder().empty()) options_.folder = Paths::Combine(Device::ContentDirectory(), kDefaultFolderName, package_);
  if (Mode() == PlayMode::Offline) return;
  if (Mode() != PlayMode::Host) throw OutOfRangeError(Format("there is no play mode {0}", Mode()));
  if (!options_.remote) throw ArgumentError("host mode needs remote services");
  if (options_.cache_root.empty()) options_.cache_root = Paths::Combine(Device::HomeDirectory(), kDefaultFolderName);
  // Only now, since the bundle folder is derived from the cache root set above.
  DeleteDrafts(BundleFolder());
}

// Even attempts go to the main address and odd ones to the fallback: 0 main, 1 fallback, 2 main
// again.
std::string PackageStore::RemoteUrl(const std::string& file_name, int32_t attempt) const {
  return attempt % 2 == 0 ? options_.remote->GetMainUrl(file_name) : options_.remote->GetFallbackUrl(file_name);
}

std::string PackageStore::ManifestFolder() const {
  return Paths::Combine(options_.cache_root, PackageFiles::kManifestFolderName);
}

std::string PackageStore::BundleFolder() const { return Paths::Combine(options_.cache_root, "Bundles", package_); }
std::string PackageStore::CachedPath(const Bundle& bundle) const {
  return Paths::Inside(BundleFolder(), bundle.FileName());
}
std::string PackageStore::BuiltInPath(const Bundle& bundle) const { return Paths::Inside(Folder(), bundle.FileName()); }

// In offline mode an unreadable manifest raises. In host mode it is logged and the next folder is
// tried, the built-in one first; null means that neither has a usable one.
std::shared_ptr<const Manifest> PackageStore::FindManifest(const std::string& version) const {
  if (Mode() == PlayMode::LooseFiles) return ListLooseFiles(version);
  // The version becomes part of file names from here on. Loose files do without this, as their
  // version names no file.
  PackageFiles::CheckName(version);
  if (Mode() == PlayMode::Offline) return ReadManifest(Folder(), version);
  for (const std::string& folder : {Folder(), ManifestFolder()}) {
    if (!Files::Exists(Paths::Combine(folder, PackageFiles::HashFileName(package_, version)))) continue;
    try {
      return ReadManifest(folder, version);
    } catch (const Error& error) {
      Log::Warning(Format("package {0} {1} in {2}: {3}", package_, version, folder, error.Message()));
    }
  }
  return nullptr;
}

std::shared_ptr<const Manifest> PackageStore::AdmitManifest(const std::string& version, std::string_view text,
                                                            std::string_view hash_file) const {
  // Parsed and compared with the expected names before anything is written, so a manifest that
  // fails either test never reaches the cache.
  auto manifest = std::make_shared<const Manifest>(Manifest::Parse(text, hash_file));
  CheckNames(*manifest, version);
  // The hash file comes last: where it is, the manifest is too.
  Files::Write(Paths::Inside(ManifestFolder(), PackageFiles::ManifestFileName(package_, version)), text);
  Files::Write(Paths::Inside(ManifestFolder(), PackageFiles::HashFileName(package_, version)), hash_file);
  return manifest;
}

void PackageStore::CheckNames(const Manifest& manifest, const std::string& version) const {
  if (manifest.package != package_ || manifest.version != version) {
    throw FormatError(Format("the manifest is that of {0} {1}", manifest.package, manifest.version));
  }
}

std::shared_ptr<const Manifest> PackageStore::ReadManifest(const std::string& folder,
                                                           const std::string& version) const {
  const Bytes hash_file = Files::Read(Paths::Inside(folder, PackageFiles::HashFileName(package_, version)));
  // A new key yields an empty pointer here. If reading or parsing raises, it stays empty and the
  // next call tries again.
  std::weak_ptr<const Manifest>& known = World::Get<ManifestsInUse>().by_hash[hash_file];
  auto manifest = known.lock();
  if (!manifest) {
    const Bytes text = Files::Read(Paths::Inside(folder, PackageFiles::ManifestFileName(package_, version)));
    known = manifest = std::make_shared<const Manifest>(Manifest::Parse(text, hash_file));
  }
  // Needed for a shared manifest too, since it was found by its hash and may have been read under
  // another name or version.
  CheckNames(*manifest, version);
  return manifest;
}

// Loose files count as one bundle, which is never fetched or read.
std::shared_ptr<const Manifest> PackageStore::ListLooseFiles(const std::string& version) const {
  // A file's bundle index is 0 by default, so every loose file refers to this one entry.
  Manifest manifest{package_, version, {Bundle()}};
  for (std::string& path : Files::ListRecursive(Folder())) manifest.files.push_back({std::move(path)});
  return std::make_shared<const Manifest>(std::move(manifest));
}

bool PackageStore::IsPresent(const Bundle& bundle, const std::string& path) const {
  // Compares only the size, which is cheap enough to ask often. Damage that keeps the size shows
  // up when the bundle is hashed.
  return !damaged_paths_.contains(path) && Files::Exists(path) && Files::Size(path) == bundle.size;
}

bool PackageStore::IsBuiltIn(const Bundle& bundle) const { return IsPresent(bundle, BuiltInPath(bundle)); }

bool PackageStore::IsCached(const Bundle& bundle) const {
  return Mode() == PlayMode::Host && IsPresent(bundle, CachedPath(bundle));
}

bool PackageStore::NeedsDownload(const Bundle& bundle) const {
  // A bundle already known to be sound needs no look at the disk.
  return Mode() == PlayMode::Host && !sound_paths_.contains(bundle.hash) && !IsCached(bundle) && !IsBuiltIn(bundle);
}

std::shared_ptr<DownloadHandler> PackageStore::MakeReceiver(const Bundle& bundle) {
  const std::string path = CachedPath(bundle);
  // The hash and path are copied into the callback, because the download may outlast the caller's
  // bundle.
  return std::make_shared<BundleReceiver>(
      bundle, path, Guarded(this, [this, hash = bundle.hash, path] { sound_paths_[hash] = path; }));
}

Task<> PackageStore::SyncCached(std::vector<Bundle> bundles) const {
  std::vector<std::string> paths;
  for (const Bundle& bundle : bundles) {
    if (IsCached(bundle)) paths.push_back(CachedPath(bundle));
  }
  // The folder itself is synced after its files, so that their names survive along with their
  // bytes.
  if (!paths.empty()) paths.push_back(BundleFolder());
  std::stop_source stop;
  auto synced = std::async(std::launch::async, [&] {
    for (const std::string& path : paths) {
      if (!stop.stop_requested()) Files::SyncToDisk(path);
    }
  });
  const ScopeExit hurry([&] { stop.request_stop(); });  // As in CheckCached.
  co_await Ready(synced);
  // Passes on an error that was raised in the thread.
  synced.get();
}

void PackageStore::ForgetVanished() {
  sound_paths_.erase_if([](const auto& copy) { return !Files::Exists(copy.second); });
}

void PackageStore::Check(const Bundle& bundle) {
  // Without this SoundPath would return the remembered path and hash nothing.
  sound_paths_.erase(bundle.hash);
  try {
    SoundPath(bundle);
  } catch (const IoError&) {
    // It counts as absent now, or its first load reports what is wrong.
  }
}

Task<> PackageStore::CheckCached(std::vector<Bundle> bundles) {
  std::vector<std::pair<Bundle, std::string>> unchecked;
  for (const Bundle& bundle : bundles) {
    // Forgets a copy that has vanished or changed its size since it was found sound.
    if (!IsPresent(bundle, sound_paths_.GetOr(bundle.hash))) sound_paths_.erase(bundle.hash);
    if (!sound_paths_.contains(bundle.hash) && IsCached(bundle)) unchecked.emplace_back(bundle, CachedPath(bundle));
  }
  if (unchecked.empty()) co_return;

  std::stop_source stop;
  auto verdicts = std::async(std::launch::async, [&] {
    std::vector<bool> sound;
    // One verdict for each bundle, in the same order, even after a stop. The false ones that a
    // stop causes are not acted on, as the task that would read them is gone.
    for (const auto& [bundle, path] : unchecked)
      sound.push_back(!stop.stop_requested() && IsSoundInCache(bundle, path));
    return sound;
  });
  // Dropping this task, as the end of the program does, waits for the thread.
  const ScopeExit hurry([&] { stop.request_stop(); });
  co_await Ready(verdicts);
  const std::vector<bool> sound = verdicts.get();
  for (size_t i = 0; i < unchecked.size(); ++i) {
    const auto& [bundle, path] = unchecked[i];
    if (sound[i]) {
      sound_paths_[bundle.hash] = path;
    } else if (!sound_paths_.contains(bundle.hash)) {
      DiscardCached(bundle);
    }
  }
}

Task<> PackageStore::CheckAhead(std::vector<Bundle> bundles) {
  for (const Bundle& bundle : bundles) {
    // A bundle of 1,048,575 bytes is left to its first read, and one of 1,048,576 is checked here.
    if (bundle.size < kLargeBundle || sound_paths_.contains(bundle.hash)) continue;
    // Loads that need the same bundle at the same time share one check.
    std::weak_ptr<BackgroundWork<std::string>>& known = checks_[bundle.hash];
    auto check = known.lock();
    if (!check) {
      const bool cached = IsCached(bundle);
      if (!cached && !IsBuiltIn(bundle)) continue;
      const std::string path = cached ? CachedPath(bundle) : BuiltInPath(bundle);
      // An empty result stands for damage. An unreadable built-in file gives that as well, instead
      // of raising in the other thread.
      const auto sound_path = [bundle, path] { return IsSoundInCache(bundle, path) ? path : std::string(); };
      known = check = Background::Start(sound_path, true);
    }
    co_await check;
    if (sound_paths_.contains(bundle.hash)) continue;
    if (check->Result().empty()) {
      // Hashes again on this thread, but also discards or marks the bad copy and turns to another
      // one if there is any.
      Check(bundle);
    } else {
      sound_paths_[bundle.hash] = check->Result();
    }
  }
}

Bytes PackageStore::Read(const Bundle& bundle, const PackedFile& file) {
  try {
    return Reader(bundle, file)();
  } catch (const IoError&) {
    // The system may clear a cache at any time.
    sound_paths_.erase(bundle.hash);
    throw;
  }
}

std::function<Bytes()> PackageStore::Reader(const Bundle& bundle, const PackedFile& file) {
  // The path is settled now, and the function holds only copies, so it can run later without
  // touching the store. Unlike Read, it does not forget the path when it fails.
  return [path = SoundPath(bundle), offset = file.offset, size = Narrow<size_t>(file.size)] {
    return Files::ReadRange(path, offset, size);
  };
}

const std::string& PackageStore::SoundPath(const Bundle& bundle) {
  const std::string* known = sound_paths_.TryGet(bundle.hash);
  // If no sound copy is found the search raises and nothing is remembered, so a later call
  // searches again.
  return known ? *known : sound_paths_.Add(bundle.hash, FindSoundCopy(bundle));
}

std::string PackageStore::FindSoundCopy(const Bundle& bundle) {
  if (IsCached(bundle)) {
    if (IsSoundInCache(bundle, CachedPath(bundle))) return CachedPath(bundle);
    DiscardCached(bundle);
  }
  if (IsBuiltIn(bundle)) {
    if (HasHashOf(bundle, BuiltInPath(bundle))) return BuiltInPath(bundle);
    // The built-in file is left where it is and only marked, so that in host mode NeedsDownload
    // asks for a fresh copy.
    damaged_paths_.Add(BuiltInPath(bundle));
  }
  throw IoError(Format("the bundle of \"{0}\" is missing or damaged", bundle.name));
}

void PackageStore::DiscardCached(const Bundle& bundle) {
  Log::Warning(Format("package {0}: the cached bundle of \"{1}\" is damaged", package_, bundle.name));
  try {
    Files::Delete(CachedPath(bundle));
  } catch (const IoError&) {
    // A file that cannot be deleted would still pass the test of its size, so its path is marked
    // instead.
    damaged_paths_.Add(CachedPath(bundle));
  }
}

}  // namespace Engine
