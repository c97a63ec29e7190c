// The hot update. It asks the entry-point service at launch and, while the hot update is enabled, every minute and on
// each reconnection. A newer revision is downloaded and marked for the next start or soft restart: nothing ever changes
// under a running game, and after one download there are no more checks. Main thread only.
#pragma once

#include <array>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "assets/update/asset_updater.h"
#include "assets/update/remote_services.h"
#include "core/kit/events/event_args.h"

namespace Assets {

class AssetUpdateController : public std::enable_shared_from_this<AssetUpdateController> {
 public:
  static constexpr std::string_view Platform = "android";
  static constexpr std::array UnpackTags = {"bale", "extra", "theme", "album"};
  // The order in which DeliveryDownload is meant to be called.
  static constexpr std::array DownloadSeqTags = {"extra", "theme", "album", "bale"};

  // The launch makes the world's one; Current is null before that.
  static std::shared_ptr<AssetUpdateController> Create();
  static std::shared_ptr<AssetUpdateController> Current();

  void Tick();
  // One whole check. `completed` learns whether a revision was downloaded, and serves the later checks too. Before the
  // default package is up, nothing happens and it is not called.
  Engine::Task<> StartUpdate(Engine::Action<bool> completed);
  // A downloaded revision needs no applying, so this calls back at once.
  void StartApply(const Engine::Action<>& callback) const;
  bool LoadInfo() { return updater_.UpdateInfo(); }
  const std::optional<std::string>& PreDownloadedVersion() const { return pre_downloaded_version_; }

  // The steps of a check.
  Engine::Task<bool> Greet();
  Engine::Task<bool> PreDownload(std::string package_name, std::string version);

  // Tools for the cache, which a check does not use. After one success, Unpack and DeliveryDownload do nothing more.
  Engine::Task<bool> Unpack();
  Engine::Task<bool> UpdatePackageManifest(std::string package_name, std::string version);
  Engine::Task<bool> DeliveryDownload(std::string package_name, std::vector<std::string> tags);
  // For the debug console: a greet that is only logged.
  Engine::Task<> TestingHotUpdate();

  std::shared_ptr<Engine::IRemoteServices> RemoteServices = std::make_shared<PackageExtension::RemoteServices>();

 private:
  AssetUpdateController();

  void Tap();
  void OnNetworkStateChanged(int32_t code);
  void OnAccountLoginSuccess(const std::string& event_name, const std::shared_ptr<Supports::EventArgs>& event_data);

  AssetUpdater updater_;
  std::optional<std::string> qvid_;
  double check_time_;
  int32_t checks_running_ = 0;
  int32_t pre_downloaded_ = 0;
  std::optional<std::string> pre_downloaded_version_;
  Engine::Action<bool> download_callback_;
  bool unpacked_ = false;
  bool deliveried_ = false;
};

}  // namespace Assets
