#include "assets/default_package.h"

#include <algorithm>

#include "assets/asset_api.h"
#include "assets/asset_log.h"
#include "assets/asset_package_helper.h"
#include "assets/unpack_shipped_manifest_operation.h"
#include "assets/update/asset_update_controller.h"
#include "core/kit/settings/applet.h"
#include "core/kit/settings/scene_entry_values.h"
#include "platform/base/clock.h"
#include "platform/base/device.h"
#include "platform/base/files.h"
#include "platform/base/numbers.h"
#include "platform/base/paths.h"
#include "platform/packages/asset_manager.h"
#include "platform/reflect/convert.h"
#include "platform/scene/asset.h"
#include "platform/scene/waits.h"

namespace Assets {
namespace {

using namespace Engine;
using LumoKit::LumoLog;
using PackageExtension::AssetPackageHelper;
using PackageExtension::UnpackShippedManifestOperation;

constexpr char kPackage[] = "Default";
static_assert(kPackage == AssetApi::K_PACKAGE_NAME);
constexpr std::string_view kCritical = AssetApi::K_BOOTSTRAP_LUA;
constexpr std::string_view kScriptFolder = "lua";
// The marker of this name holds the version whose missing bundles a start has waited for in vain.
constexpr std::string_view kIncomplete = "Default-incomplete";

std::string BuiltInVersion() { return Match3::Applet::BuildCode().value_or(""); }

std::string MarkerPath(std::string_view package_name, std::string_view package_root) {
  return Paths::Combine(package_root, PackageFiles::VersionFileName(package_name));
}

// One that cannot be read counts as the built-in version's, which then runs and leaves it as it is.
std::string ReadMarker(std::string_view package_name, std::string_view package_root) {
  try {
    return Files::TryRead(MarkerPath(package_name, package_root)).value_or("");
  } catch (const IoError& error) {
    AssetLog::Warning("read version marker fail: {0}", error.Message());
    return BuiltInVersion();
  }
}

void WriteSandboxPackageVersion(std::string_view package_name, std::string_view package_root,
                                std::string_view version) {
  try {
    Files::Write(MarkerPath(package_name, package_root), version);
  } catch (const Error& error) {
    AssetLog::Warning("write version marker fail: {0}", error.Message());
  }
}

// They are opened, so that a version which cannot be read now keeps its marker for the next start.
bool HasManifest(std::string_view package_name, std::string_view package_root, std::string_view version) {
  try {
    Files::ReadRange(Paths::Combine(package_root, PackageFiles::HashFileName(package_name, version)), 0, 0);
    Files::ReadRange(Paths::Combine(package_root, PackageFiles::ManifestFileName(package_name, version)), 0, 0);
    return true;
  } catch (const Error&) {
    return false;  // The marker may also hold something that cannot be part of a file's name, such as a line break.
  }
}

bool IsCriticalLuaLoadable(Package& package, std::string_view stage) {
  try {
    const auto handle = package.LoadAssetSync(std::string(kCritical), ClassType<TextAsset>());
    const ScopeExit release([&] { handle->Release(); });
    const Value loaded = handle->AssetObject();
    if (const auto text = FromValue<std::shared_ptr<TextAsset>>(loaded); text && !text->GetBytes().empty()) {
      AssetLog::Debug("critical lua load check ok stage={0} bytes={1}", stage, text->GetBytes().size());
      return true;
    }
    AssetLog::Error("critical lua load check failed stage={0} assetType={1} needDownload={2}", stage,
                    loaded.IsNil() ? "null" : loaded.GetType()->ShortName(), package.NeedsDownload(kCritical));
  } catch (const Error& error) {
    AssetLog::Error("critical lua load check exception stage={0} needDownload={1}: {2}", stage,
                    package.NeedsDownload(kCritical), error.Message());
  }
  return false;
}

// Logs why a step has failed, and gives the step's result.
template <class... Args>
bool Failed(std::string_view format, const Args&... args) {
  AssetLog::Error(format, args...);
  return false;
}

Task<bool> DownloadCriticalLua(Package& package) {
  AssetLog::Warning("critical lua bundle not local, foreground downloading: {0}", kCritical);
  const auto downloader = package.CreateRequiredDownloader(kCritical, {.at_once = 6, .retries = 3});
  downloader->Begin();
  // The player is waiting behind the launch picture. Transfers that share a slow line may each be silent for long, so
  // all that comes in is judged together. An address has 20 s for each 20 kB, and since a slow line may stall for
  // longer, also the time in which it brings 200 kB.
  double start = Clock::RealSeconds(), deadline = start + 20;
  for (int64_t at_start = 0, before = 0; !downloader->IsDone(); co_await NextFrame()) {
    const double now = Clock::RealSeconds();
    const int64_t bytes = downloader->Progress().current_bytes;
    // The figure falls when a transfer has to start again.
    at_start = std::min(at_start, bytes);
    before = std::min(before, bytes);
    if (bytes - before >= 20'000) {
      before = bytes;
      deadline = now + 20 + (now - start) * 200'000 / static_cast<double>(bytes - at_start);
    } else if (now > deadline) {
      downloader->GiveUpTransfers();
      start = now;
      deadline = start + 20;
      at_start = before = bytes;
    }
  }
  if (!downloader->Succeeded()) co_return Failed("critical lua bundle download failed: {0}", downloader->ErrorText());
  if (package.LacksRequiredBundles(kCritical))
    co_return Failed("critical lua bundle still missing after download: {0}", kCritical);
  if (!IsCriticalLuaLoadable(package, "after-download")) {
    co_return Failed("critical lua bundle downloaded but load failed: {0}", kCritical);
  }
  AssetLog::Debug("critical lua bundle ready: {0}", kCritical);
  const std::string folder = AssetPackageHelper::ManifestFolder();
  if (!ReadMarker(kIncomplete, folder).empty()) WriteSandboxPackageVersion(kIncomplete, folder, "");
  co_return true;
}

Task<bool> EnsureCriticalLuaReady(Package& package) {
  if (!package.IsLocationValid(kCritical))
    co_return Failed("critical lua location invalid in manifest: {0}", kCritical);
  // Only the scripts are read through, so that a start takes no longer with more pictures. Any other bundle is checked
  // at its first use, and if it is damaged the next start finds it missing.
  const bool has_scripts = package.CheckFolder(kScriptFolder);
  if (package.LacksRequiredBundles(kCritical)) {
    const std::string folder = AssetPackageHelper::ManifestFolder();
    // The built-in version has nothing to give way to, and only a game that starts can be mended by an update.
    const bool may_start = package.ActiveVersion() == BuiltInVersion() && !package.NeedsDownload(kCritical);
    const Task<bool> download = DownloadCriticalLua(package);
    // Once a start has waited in vain, the next ones leave the download to go on behind the game, if there is a game.
    if (!may_start || !has_scripts || ReadMarker(kIncomplete, folder) != BuiltInVersion()) {
      // On a slow line it may take any time, but a game that can start without it waits for five minutes at most.
      const bool has_game = has_scripts || package.ActiveVersion() != BuiltInVersion();
      const double deadline = Clock::RealSeconds() + 300;
      co_await Until([&] { return download.IsDone() || (has_game && Clock::RealSeconds() > deadline); });
      if (download.IsDone() ? download.Result() : Failed("critical lua bundle download takes too long")) co_return true;
      if (!may_start) co_return false;
      WriteSandboxPackageVersion(kIncomplete, folder, BuiltInVersion());
    }
  }
  co_return IsCriticalLuaLoadable(package, "local-check") ||
      Failed("critical lua marked local but load failed: {0}", kCritical);
}

Task<bool> FallBackToBuiltIn(Package& package, PlayMode mode, std::string broken_version) {
  const std::string built_in = BuiltInVersion();
  if (broken_version == built_in) co_return Failed("critical lua not ready on built-in version");
  AssetLog::Warning("critical lua not ready on version={0}, fallback to built-in={1}", broken_version, built_in);
  WriteSandboxPackageVersion(kPackage, AssetPackageHelper::ManifestFolder(), built_in);
  co_await std::make_shared<UnpackShippedManifestOperation>(kPackage, built_in)->Perform();
  const auto update = package.UpdateManifest(built_in);
  co_await update;
  if (!update->Succeeded()) co_return Failed("fallback UpdatePackageManifest failed: {0}", update->ErrorText());
  co_return mode != PlayMode::Host || co_await EnsureCriticalLuaReady(package) ||
      Failed("critical lua still not ready after fallback to built-in");
}

std::shared_ptr<Package> FindOrCreatePackage() {
  if (!AssetManager::IsInitialized()) AssetManager::Initialize();
  auto package = AssetManager::TryGetPackage(kPackage);
  if (!package) {
    package = AssetManager::CreatePackage(kPackage);
    AssetManager::SetDefaultPackage(package);
  }
  return package;
}

PackageOptions OptionsFor(PlayMode mode) {
  switch (mode) {
    case PlayMode::LooseFiles: return {.mode = mode, .folder = Device::ContentDirectory()};
    case PlayMode::Offline: return {.mode = mode};
    case PlayMode::Host: {
      // The level editor's scene asks for the assets before the launch has made the controller.
      const auto controller = AssetUpdateController::Current();
      return {.mode = mode,
              .remote = controller ? controller->RemoteServices : std::make_shared<PackageExtension::RemoteServices>(),
              .cache_root = AssetPackageHelper::GetMobileCacheRoot()};
    }
  }
  throw OutOfRangeError(Format("There is no asset play mode {0}", mode));
}

Task<std::string> RequestVersion(Package& package) {
  const auto request = package.RequestVersion();
  co_await request;
  co_return request->Succeeded() ? request->Version() : BuiltInVersion();
}

Task<> Require(std::shared_ptr<PackageOperation> operation) {
  co_await operation;
  if (!operation->Succeeded()) throw IoError(operation->ErrorText());
}

Task<> Refresh(RefreshOutcome* outcome) {
  if (!AssetManager::IsInitialized()) throw InvalidOperationError("The asset manager is not initialized");
  const auto package = AssetManager::TryGetPackage(kPackage);
  if (!package) throw InvalidOperationError("Default package not found");
  if (package->InitializeStatus() != PackageStatus::Succeeded) {
    throw InvalidOperationError(Format("Default package initialize status is {0}", package->InitializeStatus()));
  }
  const std::string current = outcome->current_version.emplace(package->ActiveVersion());
  const std::string target =
      outcome->target_version.emplace(co_await ChoosePackageVersion(kPackage, AssetPackageHelper::ManifestFolder()));
  const auto mark = [&](std::string_view step, std::string_view more = {}) {
    LumoLog::DebugFormat("soft-restart/> asset {0} current={1} target={2}{3}", step, current, target, more);
  };

  mark("unload begin");
  co_await Require(package->UnloadAllAssets());
  mark("unload end");
  if (current == target) {
    mark("manifest refresh skipped");
    if (!co_await EnsureCriticalLuaReady(*package)) throw IoError("critical lua not ready after asset unload");
    co_return;
  }
  mark("manifest refresh begin");
  co_await Require(package->UpdateManifest(target));
  mark("manifest refresh end", " active=" + package->ActiveVersion());
  if (!co_await EnsureCriticalLuaReady(*package)) throw IoError("critical lua not ready after manifest refresh");
}

}  // namespace

Task<bool> InitializePackagesAsync() {
  const auto package = FindOrCreatePackage();
  const PlayMode mode = Match3::SceneEntryValues::Get().AssetPlayMode;
  const auto initialize = package->Initialize(OptionsFor(mode));
  co_await initialize;
  if (!initialize->Succeeded()) co_return Failed("InitializeAsync failed: {0}", initialize->ErrorText());

  const std::string version =
      co_await (mode == PlayMode::LooseFiles ? RequestVersion(*package)
                                             : ChoosePackageVersion(kPackage, AssetPackageHelper::ManifestFolder()));
  const auto update = package->UpdateManifest(version);
  co_await update;
  if (!update->Succeeded()) {
    AssetLog::Error("UpdatePackageManifest failed: {0} version={1}", update->ErrorText(), version);
    if (mode == PlayMode::LooseFiles || version == BuiltInVersion()) co_return false;
  } else if (mode != PlayMode::Host || co_await EnsureCriticalLuaReady(*package)) {
    co_return true;
  }
  co_return co_await FallBackToBuiltIn(*package, mode, version);
}

Task<std::string> ChoosePackageVersion(std::string package_name, std::string package_root) {
  const auto number = [](std::string_view version) { return TryParse<int32_t>(version).value_or(0); };
  const std::string built = BuiltInVersion();
  const std::string marked = ReadMarker(package_name, package_root);

  if (!marked.empty() && number(built) < number(marked)) {
    if (HasManifest(package_name, package_root, marked)) co_return marked;
    AssetLog::Warning("Package version marker invalid, fallback to built-in. version={0}", marked);
    co_return built;
  }
  const auto unpack = std::make_shared<UnpackShippedManifestOperation>(package_name, built)->Perform();
  co_await unpack;
  if (!unpack->IsSuccess()) {
    AssetLog::Warning("Unpack built-in manifest fail: {0}", unpack->ErrorInfo());
  } else if (marked != built) {
    WriteSandboxPackageVersion(package_name, package_root, built);
  }
  co_return built;
}

Task<RefreshOutcome> RefreshDefaultPackage() {
  RefreshOutcome outcome;
  try {
    co_await Refresh(&outcome);
  } catch (const std::exception&) {
    outcome.error = ErrorMessage(std::current_exception());
  }
  co_return outcome;
}

}  // namespace Assets
