// Brings all that a revision needs into the cache, if the disk has room, and leaves the active revision alone.
// It succeeds only once the disk has it all, since the marker that is written next vouches for that.
// It fails with -1 and the asset manager's text.
#pragma once

#include <memory>
#include <string>

#include "core/kit/operations/operation_base.h"
#include "platform/packages/package.h"

namespace Assets::AssetUpdate {

class PreDownloadOperation final : public Supports::OperationBase {
 public:
  // The room to leave free beyond the download's size.
  static constexpr int32_t RedundantMb = 20;
  static constexpr int32_t MageBytes = 1 << 20;

  PreDownloadOperation(std::string_view package_name, std::string target_reversion);

  void Start() override;
  void Update() override;

  bool IsDownloading() const { return downloader_ && !downloader_->IsDone(); }
  const std::shared_ptr<Engine::Downloader>& DownloaderOperation() const { return downloader_; }

  Engine::Action<const Engine::DownloadProgress&> DownloadProgressCallback;

 private:
  void BeginDownload();
  // True when it has succeeded; its failure becomes this operation's.
  bool HasSucceeded(const Engine::PackageOperation& step);

  std::shared_ptr<Engine::Package> package_;
  std::string target_version_;
  std::shared_ptr<Engine::VersionPreparation> preparation_;
  std::shared_ptr<Engine::Downloader> downloader_;
  std::shared_ptr<Engine::PackageOperation> flush_;
};

}  // namespace Assets::AssetUpdate
