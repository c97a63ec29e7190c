// The state of the hot update's checks: the revision that is loaded, and the last greet and pre-download.
#pragma once

#include <memory>
#include <optional>
#include <string>

#include "assets/update/greet_server_operation.h"
#include "assets/update/pre_download_operation.h"

namespace Assets {

class AssetUpdater {
 public:
  AssetUpdater();

  // Reads the default package's revision. False, with nothing read, until that package is up.
  bool UpdateInfo();
  // A revision that is no number counts as 0, and is never updated.
  bool HasNewVersion() const;

  // Both are performed at once, and replace the one that was kept.
  std::shared_ptr<AssetUpdate::GreetServerOperation> GreetServer(std::optional<std::string> qvid,
                                                                 std::string_view app_version, int32_t asset_reversion);
  std::shared_ptr<AssetUpdate::PreDownloadOperation> PreDownload(std::string_view package_name, std::string version);

  bool IsRunning() const;
  bool IsReady() const;
  int32_t CurrentRevision() const { return current_revision_; }
  int32_t TargetRevision() const { return greet_ ? greet_->Reversion() : 0; }
  std::optional<AssetUpdate::ServerStatusInfo> ServerStatus() const {
    return greet_ ? greet_->ServerStatus() : std::nullopt;
  }
  std::optional<AssetUpdate::Pharon> Pharon() const { return greet_ ? greet_->Pharon() : std::nullopt; }
  const ::AssetUpdate::UriResolver& Resolver() const { return resolver_; }

 private:
  ::AssetUpdate::UriResolver resolver_;
  std::shared_ptr<Engine::Package> default_package_;
  int32_t current_revision_ = 0;
  std::shared_ptr<AssetUpdate::GreetServerOperation> greet_;
  std::shared_ptr<AssetUpdate::PreDownloadOperation> pre_download_;
};

}  // namespace Assets
