/*
 * Passes loads on to the asset manager and keeps the little state that this needs. Loads from the
 * default package go straight through, and their handles are not kept here. Area loads store a
 * handle for each asset, so that a caller can release by the asset alone. Initialize starts
 * StartUp and queues callbacks until the result is known; the queue, the result and the area
 * handles live in one ApiState in the World.
 */
#include "assets/asset_api.h"

#include <algorithm>

#include "assets/default_package.h"
#include "core/kit/logging/lumo_log.h"
#include "platform/base/checked.h"
#include "platform/base/clock.h"
#include "platform/packages/asset_manager.h"
#include "platform/scene/asset.h"
#include "platform/scene/world.h"

namespace Assets {
namespace {

using namespace Engine;
using LumoKit::LumoLog;

// An empty result with started set means that start-up is still under way. A result of false is
// final too: Initialize answers with it and does not try again.
struct ApiState {
  bool started = false;
  std::optional<bool> result;
  std::vector<Action<bool>> waiting;
  std::vector<std::shared_ptr<AssetHandle>> area_assets;
};

ApiState& State() { return World::Get<ApiState>(); }

Task<> StartUp() {
  const double start = Clock::RealSeconds();
  LumoLog::DebugFormat("AssetApi.Initialize ET={0:0.###}", start);
  bool ok = false;
  // An exception counts as a failed start, so the waiting callers still get their answer.
  try {
    ok = co_await InitializePackagesAsync();
  } catch (const std::exception&) {
    LumoLog::Exception(std::current_exception());
  }
  const double cost = Clock::RealSeconds() - start;
  ok ? LumoLog::DebugFormat("AssetApi.Initialize OK. costTime={0:0.###}", cost)
     : LumoLog::ErrorFormat("ovk/core/> AssetApi.Initialize Failed. costTime={0:0.###}", cost);
  // The result is set before the callbacks run, so one that calls Initialize again is answered at
  // once. The list is emptied first, so the loop does not walk a vector that changes, and an error
  // in one callback does not keep the rest from theirs.
  State().result = ok;
  for (const auto& completed : std::exchange(State().waiting, {})) CatchAndLog([&] { completed(ok); });
}

Task<> Refresh(AssetApi::RefreshCallback completed) {
  // Success is simply the absence of an error text.
  const auto [current, target, error] = co_await RefreshDefaultPackage();
  if (completed) completed(!error, current, target, error);
}

std::shared_ptr<Package> AreaPackage() { return AssetManager::TryGetPackage("Area"); }

auto FindAreaAsset(const Value& asset) {
  return std::ranges::find(State().area_assets, asset, &AssetHandle::AssetObject);
}

}  // namespace

void AssetApi::Initialize(Action<bool> completed) {
  ApiState& state = State();
  if (state.result) {
    if (completed) completed(*state.result);
    return;
  }
  // Queued before StartUp is called, so this caller is answered even if start-up ends without a
  // pause.
  if (completed) state.waiting.push_back(std::move(completed));
  // The exchange yields false to the first caller only, who then starts the work.
  if (!std::exchange(state.started, true)) StartUp();
}

void AssetApi::RefreshDefaultPackageManifestForSoftRestart(RefreshCallback completed) { Refresh(std::move(completed)); }

Task<std::string> AssetApi::LoadPackageVersion(std::string package_name, std::string package_root) {
  return ChoosePackageVersion(std::move(package_name), std::move(package_root));
}

Value AssetApi::Load(std::string asset_path, const Type& type) {
  return AssetManager::DefaultPackage().LoadAssetSync(std::move(asset_path), type)->AssetObject();
}

void AssetApi::LoadAsync(std::string asset_path, const Type& type, Action<Value> callback) {
  // Raised before the load begins, so no load is left without a receiver.
  if (!callback) ThrowNullReference("the callback of LoadAsync");
  AssetManager::DefaultPackage()
      .LoadAssetAsync(std::move(asset_path), type)
      ->OnCompleted([callback](std::shared_ptr<PackageOperation> load) {
        callback(static_cast<AssetHandle&>(*load).AssetObject());
      });
}

List<std::shared_ptr<Asset>> AssetApi::LoadAll(std::string asset_path, const Type* type) {
  const auto handle =
      AssetManager::DefaultPackage().LoadSubAssetsSync(std::move(asset_path), type ? *type : ClassType<Asset>());
  return handle->Succeeded() ? MakeList(handle->SubAssets()) : nullptr;
}

void AssetApi::LoadScene(std::string scene_path, LoadSceneMode mode) {
  AssetManager::DefaultPackage().LoadSceneAsync(std::move(scene_path), mode);
}

std::shared_ptr<Package> AssetApi::GetPackage(std::string_view name) { return AssetManager::GetPackage(name); }

Value AssetApi::LoadAreaAsset(std::string address, const Type& type) {
  const auto package = AreaPackage();
  if (!package) return {};
  const auto handle = package->LoadAssetSync(std::move(address), type);
  const Value asset = handle->AssetObject();
  // Keeps one handle for each distinct asset. Three loads of the same asset store the first handle
  // and release the other two, which is why a single ReleaseAreaAsset is enough. The handle of a
  // nil asset is released too, as nobody could name it later.
  if (asset.IsNil() || FindAreaAsset(asset) != State().area_assets.end()) {
    handle->Release();
  } else {
    State().area_assets.push_back(handle);
  }
  return asset;
}

void AssetApi::ReleaseAreaAsset(const Value& asset) {
  const auto held = FindAreaAsset(asset);
  if (held == State().area_assets.end()) return;
  // The copy keeps the handle alive, since erase destroys the list's own pointer and makes the
  // iterator invalid. An asset that is not in the list is left alone.
  const auto handle = *held;
  State().area_assets.erase(held);
  handle->Release();
}

bool AssetApi::HasAreaAsset(std::string_view address) {
  const auto package = AreaPackage();
  return package && package->IsLocationValid(address) && !package->NeedsDownload(address);
}

}  // namespace Assets
