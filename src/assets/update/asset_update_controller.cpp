/*
 * Decides when to look for a newer asset revision, and carries a check through to the marker that
 * the next start reads. Tick and a network change go through Tap, which holds back while a check
 * runs or once a revision has been fetched; StartUpdate may also be called directly. It refreshes
 * what the updater knows of the package, greets the server, compares revisions, downloads and
 * marks, then reports through the stored callback. The other tasks stand apart from this path.
 */
#include "assets/update/asset_update_controller.h"

#include "assets/asset_api.h"
#include "assets/asset_log.h"
#include "assets/asset_package_helper.h"
#include "assets/update/update_traces.h"
#include "core/kit/events/event_dispatcher.h"
#include "core/kit/registry/service_interfaces.h"
#include "core/kit/sdk_values/kq_session.h"
#include "core/kit/settings/hot_update.h"
#include "platform/base/clock.h"
#include "platform/base/files.h"
#include "platform/base/paths.h"
#include "platform/packages/asset_manager.h"
#include "platform/scene/application.h"
#include "platform/scene/waits.h"
#include "platform/scene/world.h"
#include "services/held_operation.h"

namespace Assets {
namespace {

using namespace Engine;
using ::AssetUpdate::HotUpdate;
using LumoKit::LumoLog;
using Supports::ErrorJson;

constexpr double kCheckInterval = 60;

struct ControllerState {
  std::shared_ptr<AssetUpdateController> controller;
};

// Writes a line each time another file is done.
auto ProgressLogger(std::string_view step) {
  // `done` lives in the closure, so each logger counts for itself: reports with the counts 0, 1,
  // 1, 2 write two lines, at 1 and at 2. `step` is only a view, so its text must outlive the
  // logger; the callers pass literals.
  return [step, done = 0](const DownloadProgress& progress) mutable {
    if (std::exchange(done, progress.current_count) == progress.current_count) return;
    LumoLog::DebugFormat("ovk/updater/> {0} progress: {1}/{2}", step, progress.current_count, progress.total_count);
  };
}

// The last step of an update, and the only one that changes what the next start runs.
void MarkForNextStart(std::string_view package_name, std::string_view version) {
  // ChoosePackageVersion reads this marker and follows it only if its number is above the build's:
  // with build 120, a marker of 125 starts 125, while one of 118 starts 120. If the version's
  // manifest is not in the folder, the old marker stays.
  const std::string folder = PackageExtension::AssetPackageHelper::ManifestFolder();
  if (!Files::Exists(Paths::Combine(folder, PackageFiles::ManifestFileName(package_name, version)))) return;
  Files::Write(Paths::Combine(folder, PackageFiles::VersionFileName(package_name)), version);
}

Package& PackageNamed(std::string_view name) { return Deref(AssetManager::GetPackage(name), name); }

}  // namespace

// The first check by Tick is due one interval after construction, so it does not compete with the
// one made at launch.
AssetUpdateController::AssetUpdateController() : check_time_(Clock::RealSeconds() + kCheckInterval) {}

std::shared_ptr<AssetUpdateController> AssetUpdateController::Create() {
  // The constructor is private, which rules out make_shared here.
  const std::shared_ptr<AssetUpdateController> controller(new AssetUpdateController());
  LumoKit::Services::Require<LumoKit::INetworkStateService>().AddStateChangeListener(
      Bind<&AssetUpdateController::OnNetworkStateChanged>(controller.get()));
  Match3::Core::EventDispatcher::Await("KQAccount_OnLoginSuccess",
                                       Bind<&AssetUpdateController::OnAccountLoginSuccess>(controller.get()));
  // The world's state shares ownership, so the controller lives on when the caller drops the
  // returned pointer.
  return World::Get<ControllerState>().controller = controller;
}

std::shared_ptr<AssetUpdateController> AssetUpdateController::Current() {
  return World::Get<ControllerState>().controller;
}

void AssetUpdateController::OnNetworkStateChanged(int32_t code) {
  // Other codes are ignored. `check_time_` is left alone, so a check made here does not delay the
  // one that Tick has planned.
  if (code == 0) Tap();
}

void AssetUpdateController::OnAccountLoginSuccess(const std::string&,
                                                  const std::shared_ptr<Supports::EventArgs>& event_data) {
  const auto session = Deref(event_data, "the login's arguments").Get<std::shared_ptr<brisvanegame::KQSession>>(0);
  // A login without a session keeps the earlier `qvid_`, which the next greet then sends.
  if (session) qvid_ = session->Qvid;
}

void AssetUpdateController::Tick() {
  if (!HotUpdate::Enabled() || Clock::RealSeconds() <= check_time_) return;
  // Counted from now and not from the missed time: if a check was due at 60 and Tick first runs at
  // 75, the next is due after 135. It moves on even when Tap declines, so a busy minute is skipped
  // and not made up.
  check_time_ = Clock::RealSeconds() + kCheckInterval;
  Tap();
}

void AssetUpdateController::Tap() {
  // A check is also running in the frame between its greet and its download, when neither operation is.
  const bool busy = checks_running_ > 0 || updater_.IsRunning();
  // PreDownload stores the target revision in `pre_downloaded_`, and any value from 1 up ends
  // these checks. The callback is passed as a copy, because StartUpdate moves its parameter back
  // into the same member.
  if (HotUpdate::Enabled() && !busy && pre_downloaded_ < 1) StartUpdate(download_callback_);
}

Task<> AssetUpdateController::StartUpdate(Action<bool> completed) {
  // UpdateInfo also reads the active revision afresh, which both the greet and HasNewVersion below
  // depend on.
  if (!AssetManager::IsInitialized() || !updater_.UpdateInfo()) co_return;
  download_callback_ = std::move(completed);
  // A count and not a flag, since a direct call may overlap a check begun by Tap. It drops only
  // when the coroutine ends, so a Tap made from within the callback still finds the check running.
  ++checks_running_;
  const ScopeExit done([this] { --checks_running_; });
  bool ok = false;
  if (co_await Greet()) {
    if (updater_.HasNewVersion()) {
      ok = co_await PreDownload(std::string(AssetApi::K_PACKAGE_NAME), updater_.ServerStatus()->BuildNumber);
    } else {
      AssetLog::Debug("NO new version");
    }
  }
  // Called with false too, when the greet failed, nothing newer was found or the download failed.
  if (download_callback_) download_callback_(ok);
}

void AssetUpdateController::StartApply(const Action<>& callback) const {
  if (callback) callback();
}

// True means only that the server answered. Whether its revision is newer is for HasNewVersion to
// say.
Task<bool> AssetUpdateController::Greet() {
  AssetLog::Debug("greet start");
  LumoLog::Debug("ovk/updater/> Greet start");
  const double start = Clock::RealSeconds();
  const auto greet = updater_.GreetServer(qvid_, Application::Version(), updater_.CurrentRevision());
  co_await greet;
  LumoLog::DebugFormat("ovk/updater/> Greet end: {0:0.###}", Clock::RealSeconds() - start);
  if (!greet->IsSuccess()) {
    LumoLog::WarningFormat("ovk/updater/> Greet fail: {0} {1}", greet->ErrorCode(), ErrorJson(*greet));
    co_return false;
  }
  LumoLog::DebugFormat("ovk/updater/> Greet ok, {0}", greet->Reversion());
  UpdateTraces::TraceFoundNewVersion(updater_.CurrentRevision(), greet->Reversion());
  co_return true;
}

Task<bool> AssetUpdateController::PreDownload(std::string package_name, std::string version) {
  const auto download = updater_.PreDownload(package_name, version);
  // Replaces the callback that the updater has set, so the log gets one line per finished file
  // instead of one per report.
  download->DownloadProgressCallback = ProgressLogger("PreDownload");
  co_await download;
  if (download->IsSuccess()) {
    const DownloadProgress& progress = download->DownloaderOperation()->Progress();
    LumoLog::DebugFormat("ovk/updater/> PreDownload: {0}/{1}KB", progress.current_bytes / 1024,
                         progress.total_bytes / 1024);
    try {
      MarkForNextStart(package_name, version);
    } catch (const IoError& error) {
      // A marker that cannot be written turns the finished download into a failure.
      // `pre_downloaded_` then stays as it was, and a later check may try again.
      download->SetFailure(-1, error.Message());
    }
  }
  // Tested anew and not as an else, to catch the failure set just above as well.
  if (!download->IsSuccess()) {
    LumoLog::WarningFormat("ovk/updater/> PreDownload fail: {0}", ErrorJson(*download));
    co_return false;
  }
  UpdateTraces::TraceDownloadEnded(updater_.CurrentRevision(), version);
  UpdateTraces::TraceApplyNewVersion(ToText(updater_.CurrentRevision()), version);
  pre_downloaded_version_ = version;
  pre_downloaded_ = updater_.TargetRevision();
  co_return true;
}

Task<bool> AssetUpdateController::Unpack() {
  if (unpacked_) co_return true;
  AssetLog::Debug("unpack start");
  const double start = Clock::RealSeconds();
  const auto unpacker = PackageNamed(AssetApi::K_PACKAGE_NAME)
                            .CreateUnpacker({UnpackTags.begin(), UnpackTags.end()}, {.at_once = 3, .retries = 3});
  unpacker->Begin();
  co_await unpacker;
  AssetLog::Debug("unpack end: {0:0.###}", Clock::RealSeconds() - start);
  // Set only from the result, so after a failure the next call tries again.
  unpacked_ = unpacker->Succeeded();
  unpacked_ ? AssetLog::Debug("unpack ok, file count {0}", unpacker->Progress().total_count)
            : AssetLog::Debug("unpack failed! {0}", unpacker->ErrorText());
  co_return unpacked_;
}

// Moves the package itself to the version and writes no marker, so the next start's choice stays
// the same. The strings are taken by value because the coroutine needs them after the caller has
// gone on.
Task<bool> AssetUpdateController::UpdatePackageManifest(std::string package_name, std::string version) {
  const auto update = PackageNamed(package_name).UpdateManifest(std::move(version));
  co_await update;
  if (!update->Succeeded()) AssetLog::Warning("UpdatePackageManifest fail: {0}", update->ErrorText());
  co_return update->Succeeded();
}

Task<bool> AssetUpdateController::DeliveryDownload(std::string package_name, std::vector<std::string> tags) {
  if (deliveried_) co_return true;
  LumoLog::Debug("ovk/updater/> Delivery start");
  const double start = Clock::RealSeconds();
  const auto downloader = PackageNamed(package_name).CreateTagDownloader(tags, {.at_once = 10, .retries = 3});
  // Added before Begin, so that no progress is reported before the logger listens.
  downloader->progressed.Add(ProgressLogger("Delivery"));
  downloader->Begin();
  co_await downloader;
  LumoLog::DebugFormat("ovk/updater/> Delivery cost {0:0.###}s", Clock::RealSeconds() - start);
  deliveried_ = downloader->Succeeded();
  deliveried_ ? LumoLog::DebugFormat("ovk/updater/> Delivery ok. file count {0}", downloader->Progress().total_count)
              : LumoLog::Debug("ovk/updater/> Delivery failed! " + downloader->ErrorText());
  co_return deliveried_;
}

Task<> AssetUpdateController::TestingHotUpdate() {
  // Built here and not through the updater's GreetServer, so its answer never reaches
  // HasNewVersion and Tap does not see it as a running check.
  const auto greet = std::make_shared<AssetUpdate::GreetServerOperation>(
      updater_.Resolver(), Version::Parse(Application::Version()), updater_.CurrentRevision(), qvid_);
  co_await greet->Perform();
  greet->IsSuccess() ? AssetLog::Debug("greet ok, {0}", greet->Reversion())
                     : AssetLog::Warning("greet fail: {0} {1}", greet->ErrorCode(), ErrorJson(*greet));
}

}  // namespace Assets
