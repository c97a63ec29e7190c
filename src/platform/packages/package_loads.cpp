// Loading from a package, and counting what is loaded.
#include <algorithm>

#include "platform/base/clock.h"
#include "platform/base/format.h"
#include "platform/base/log.h"
#include "platform/base/text.h"
#include "platform/packages/package.h"
#include "platform/packages/package_store.h"
#include "platform/reflect/convert.h"
#include "platform/scene/content.h"
#include "platform/scene/time.h"
#include "platform/scene/waits.h"
#include "platform/scene/world.h"

namespace Engine {
namespace {

// The asset is not to be had, which callers expect now and then; unlike a bad file, which is a fault of the content.
LUMO_ERROR(UnavailableError, Error);

// Asynchronous loads share a few milliseconds of each frame. The first to ask in a frame always goes ahead.
struct LoadingTime {
  static constexpr double kSecondsInAFrame = 0.004;

  // The first ask in a frame finds another frame number stored and restarts the clock, so it
  // compares 0 with 0.004 and gets true. If that was at 5.000 s, an ask at 5.003 still passes and
  // one at 5.005 has to wait for the next frame.
  bool IsLeft() {
    const double now = Clock::RealSeconds();
    if (std::exchange(frame, Time::FrameCount()) != Time::FrameCount()) began = now;
    return now - began < kSecondsInAFrame;
  }

  int32_t frame = -1;
  double began = 0;
};

Until TimeToLoad() {
  return Until([] { return World::Get<LoadingTime>().IsLeft(); });
}

// Raises the error again after logging it, so that the operation which runs the work can still put
// it into its error text.
Task<> LogFailure(Task<> work, std::string what) {
  try {
    co_await std::move(work);
  } catch (const UnavailableError& error) {
    Log::Warning(Format("{0}: {1}", what, error.Message()));
    throw;
  } catch (...) {
    Log::Error(Format("{0}: {1}", what, DescribeError(std::current_exception())));
    throw;
  }
}

}  // namespace

std::shared_ptr<AssetHandle> Package::LoadAssetSync(std::string location, const Type& type) {
  return StartLoad({std::move(location), &type, LoadKind::Whole}, false);
}

std::shared_ptr<AssetHandle> Package::LoadAssetAsync(std::string location, const Type& type) {
  return StartLoad({std::move(location), &type, LoadKind::Whole}, true);
}

std::shared_ptr<AssetHandle> Package::LoadSubAssetsSync(std::string location, const Type& type) {
  return StartLoad({std::move(location), &type, LoadKind::Parts}, false);
}

std::shared_ptr<AssetHandle> Package::LoadSubAssetsAsync(std::string location, const Type& type) {
  return StartLoad({std::move(location), &type, LoadKind::Parts}, true);
}

std::shared_ptr<AssetHandle> Package::LoadSceneAsync(std::string location, LoadSceneMode mode) {
  const auto handle = NewHandle(std::move(location));
  Track(handle, LoadScene(handle, mode));
  return handle;
}

ContentLibrary& Package::Library() const {
  // Called for its check alone: without an active version it raises, before back() could be asked
  // of an empty list.
  Active();
  return *libraries_.back();
}

std::shared_ptr<AssetHandle> Package::NewHandle(std::string location) {
  Active();
  const auto handle = std::make_shared<AssetHandle>(std::move(location));
  // While a sweep is waiting, further releases start no other; that one sweep finds their assets
  // too.
  handle->on_last_release_ = Guarded(this, [this] {
    if (World::Exists() && !freeing_.IsRunning()) freeing_ = FreeReleased();
  });
  return handle;
}

// The handle takes a copy of the location before the key is moved into the task.
std::shared_ptr<AssetHandle> Package::StartLoad(LoadKey key, bool later) {
  const auto handle = NewHandle(std::get<std::string>(key));
  Track(handle, Load(handle, std::move(key), later));
  return handle;
}

void Package::Track(const std::shared_ptr<AssetHandle>& handle, Task<> work) {
  handle->Run(
      LogFailure(std::move(work), Format("cannot load \"{0}\" from the package {1}", handle->Location(), name_)));
  // The work may have run to its end already, and then there is nothing for an unload to cancel.
  if (handle->IsDone()) return;
  pending_.push_back(handle);
  handle->OnCompleted(Guarded(this, [this](const std::shared_ptr<PackageOperation>&) {
    // The status is set before the callbacks run, so the load that has just ended is among those
    // removed. After an unload has taken the list away, this finds nothing and does no harm.
    std::erase_if(pending_, [](const auto& load) { return load->IsDone(); });
  }));
}

Task<> Package::Load(std::shared_ptr<AssetHandle> handle, LoadKey key, bool later) {
  if (!IsLoaded(key)) {
    // Held until the import below is over, since the import finds the decoded assets only while
    // somebody holds them.
    ContentLibrary::DecodedAssets decoded;
    if (later) {
      decoded = co_await ReadAhead(handle->Location(), std::get<const Type*>(key));
    } else {
      co_await MakeLocal(handle->Location(), false);
    }
    // Asked again because another load of the same key may have finished during the wait;
    // importing twice would replace its entry and split the count of handles. An entry whose
    // template was destroyed is replaced, while older handles keep the record they have.
    if (!IsLoaded(key)) loaded_.insert_or_assign(key, std::make_shared<LoadedAsset>(Import(key)));
  }
  handle->loaded_ = loaded_.at(key);
  // Nothing can suspend between storing the entry and counting this handle, so FreeReleased never
  // sees the new entry at 0.
  ++handle->loaded_->handles;
}

bool Package::IsLoaded(const LoadKey& key) const {
  const auto known = loaded_.find(key);
  // A script may have destroyed a template.
  return known != loaded_.end() && !known->second->object.IsDestroyed();
}

Task<> Package::LoadScene(std::shared_ptr<AssetHandle> handle, LoadSceneMode mode) {
  const std::string& name = handle->Location();
  // Only the reading ahead needs the full location: if "home" is not found as it stands,
  // "scenes/home" is decoded. The scene manager is still given the plain name.
  const std::string location = Library().Locate(name, kSceneExtension) ? name : "scenes/" + name;
  const auto decoded = co_await ReadAhead(location, &ClassType<SceneObject>());
  // This record stays out of loaded_, so each scene load has its own and the sweep for released
  // assets does not look at it.
  handle->loaded_ = std::make_shared<LoadedAsset>(ToValue(SceneManager::LoadScene(Library(), name, mode)));
}

Task<ContentLibrary::DecodedAssets> Package::ReadAhead(std::string location, const Type* type) {
  // The library that decoding was begun with, or null. Libraries of earlier versions are kept, so
  // comparing addresses is enough to tell versions apart.
  const ContentLibrary* library = nullptr;
  ContentLibrary::DecodedAssets decoded;
  const auto begin = [&] {
    library = &Library();
    decoded = Library().DecodeAhead(location, *type);
  };
  // At once, so that a small file is ready in the next frame.
  const bool is_local = IsLocationValid(location) && !NeedsDownload(location);
  // The time is asked for last, so that a load which cannot begin yet does not use up the frame's
  // first turn. If any of this fails, the loop below begins the decoding instead.
  if (is_local && store_->CheckAhead(Active().BundlesFor(location)).IsDone() && World::Get<LoadingTime>().IsLeft())
    begin();
  co_await NextFrame();
  const ContentLibrary* active = nullptr;
  do {
    active = &Library();
    co_await MakeLocal(location, true);
    // Making the files local may have taken many frames, so the turn is asked for only now.
    co_await TimeToLoad();
    // Another version may have become active meanwhile, which has files of its own.
    if (active != &Library()) continue;
    // Skipped when decoding was begun above with this same library, so that nothing is decoded
    // twice.
    if (library != active) begin();
    for (const auto& asset : decoded) co_await asset;
    // The caller imports on the main thread as soon as this returns, and waiting for the decoders
    // may have cost the turn gained before.
    co_await TimeToLoad();
  } while (active != &Library());
  co_return decoded;
}

Task<> Package::MakeLocal(std::string location, bool may_wait) {
  if (unloads_running_ > 0) throw UnavailableError("the package is being unloaded");
  if (!IsLocationValid(location)) throw UnavailableError("there is no such location");
  // This comes before the question below, since a damaged bundle counts as missing only once the
  // check has found it. A synchronous load leaves the check to its first read.
  if (may_wait) co_await store_->CheckAhead(Active().BundlesFor(location));
  if (!NeedsDownload(location)) co_return;
  if (!may_wait) throw UnavailableError("it has not been downloaded");
  const auto downloader = CreateDownloaderOfMissing(Active().BundlesFor(location), {});
  downloader->Begin();
  co_await downloader;
  // Awaiting the downloader does not raise its failure, so it is turned into an error here, of the
  // kind that is logged as a warning.
  if (!downloader->Succeeded()) throw UnavailableError(downloader->ErrorText());
}

LoadedAsset Package::Import(const LoadKey& key) const {
  const auto& [location, type, kind] = key;
  if (kind == LoadKind::Whole) {
    Value object = Library().TryLoad(location, *type);
    if (object.IsNil()) {
      // For a location such as "ui/atlas#icon" the text speaks of a missing part, and for
      // "ui/atlas" of an asset of another type.
      const bool is_part = Text::Contains(location, "#");
      throw UnavailableError(Format(is_part ? "there is no such {0} in it" : "it is no {0}", type->ShortName()));
    }
    return {std::move(object)};
  }
  const auto whole = Library().TryLoad<Asset>(location);
  if (!whole) throw UnavailableError("it is no asset");
  auto parts = whole->SubAssets();
  // With Object as the type all parts are kept. With another type the list may end up empty, which
  // is still a success.
  if (type != &ClassType<Object>()) {
    std::erase_if(parts, [&](const auto& part) { return !ToValue(part).GetType()->IsA(*type); });
  }
  return {ToValue(whole), std::move(parts)};
}

// Once a frame at most, and not at once: an asset is often loaded again right after its release.
Task<> Package::FreeReleased() {
  co_await NextFrame();
  // An asset that was loaded again during the wait has a count above 0 and stays. The entries go
  // first, so that they no longer hold their objects when the libraries look for unused ones.
  std::erase_if(loaded_, [](const auto& entry) { return entry.second->handles == 0; });
  for (const auto& library : libraries_) library->UnloadUnused();
}

std::shared_ptr<PackageOperation> Package::UnloadAllAssets() {
  const auto operation = std::make_shared<PackageOperation>();
  operation->Run(Unload());
  return operation;
}

Task<> Package::Unload() {
  // A count rather than a flag, because unloads may overlap: loads are refused until the last of
  // them has passed its next frame.
  ++unloads_running_;
  // The list is taken out first, as releasing a handle may end it, and its callback then erases
  // from pending_.
  for (const auto& handle : std::exchange(pending_, {})) handle->Release();
  // Empties the shared record itself, so that handles which still point to it no longer hold the
  // asset.
  for (const auto& [key, loaded] : std::exchange(loaded_, {})) *loaded = {};
  for (const auto& library : libraries_) library->UnloadAll();
  if (store_) store_->ForgetVanished();
  co_await NextFrame();
  --unloads_running_;
  // Loads are accepted again during this wait, which concerns only the decoding that was under way
  // for unloaded assets.
  co_await Until([this] {
    return std::ranges::none_of(libraries_, [](const auto& library) { return library->IsDecodingUnloaded(); });
  });
}

}  // namespace Engine
