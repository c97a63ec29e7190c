/*
 * Keeps what one update check needs to know: the default package, its revision, and the latest
 * greet and download. UpdateInfo has to come first, since HasNewVersion compares the server's
 * answer with the revision read there. Both operations are started here and also returned, so the
 * caller can await them while IsRunning watches the same objects.
 */
#include "assets/update/asset_updater.h"

#include "assets/asset_api.h"
#include "core/kit/logging/lumo_log.h"
#include "core/kit/network/io.h"
#include "core/kit/settings/applet.h"
#include "platform/base/numbers.h"
#include "platform/packages/asset_manager.h"

namespace Assets {

using namespace Engine;
using LumoKit::LumoLog;

AssetUpdater::AssetUpdater() : resolver_(Match3::Applet::SdkProduction()) { ::AssetUpdate::IO::Create(); }

bool AssetUpdater::UpdateInfo() {
  default_package_ = AssetManager::TryGetPackage(AssetApi::K_PACKAGE_NAME);
  if (!IsReady()) return false;
  // A version that is not a number becomes 0, which HasNewVersion never treats as outdated.
  current_revision_ = TryParse<int32_t>(default_package_->ActiveVersion()).value_or(0);
  LumoLog::DebugFormat("ovk/updater/> current revision: {0}", current_revision_);
  return true;
}

bool AssetUpdater::HasNewVersion() const {
  // With revision 120 active, an answer of 121 is new, while 120 or 119 is not. An unknown
  // revision, 0, gives false whatever the server says.
  return greet_ && greet_->IsSuccess() && 0 < current_revision_ && current_revision_ < greet_->Reversion();
}

std::shared_ptr<AssetUpdate::GreetServerOperation> AssetUpdater::GreetServer(std::optional<std::string> qvid,
                                                                             std::string_view app_version,
                                                                             int32_t asset_reversion) {
  // Replaces the previous greet, so an older answer no longer counts, even if this one fails.
  greet_ = std::make_shared<AssetUpdate::GreetServerOperation>(resolver_, Version::Parse(app_version), asset_reversion,
                                                               std::move(qvid));
  greet_->Perform();
  return greet_;
}

std::shared_ptr<AssetUpdate::PreDownloadOperation> AssetUpdater::PreDownload(std::string_view package_name,
                                                                             std::string version) {
  pre_download_ = std::make_shared<AssetUpdate::PreDownloadOperation>(package_name, std::move(version));
  pre_download_->DownloadProgressCallback = [](const DownloadProgress& progress) {
    LumoLog::DebugFormat("updater/> pre-download progress: {0}/{1} {2}/{3}", progress.total_count,
                         progress.current_count, progress.current_bytes, progress.total_bytes);
  };
  pre_download_->Perform();
  return pre_download_;
}

bool AssetUpdater::IsRunning() const {
  // An operation that was never made counts as idle. Between a finished greet and the download's
  // start this is false, which is why the controller also counts its checks.
  return (greet_ && !greet_->IsDone()) || (pre_download_ && !pre_download_->IsDone());
}

bool AssetUpdater::IsReady() const {
  return default_package_ && default_package_->InitializeStatus() == PackageStatus::Succeeded;
}

}  // namespace Assets
