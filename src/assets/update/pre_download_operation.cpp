/*
 * Takes a package through three steps in order: prepare the version, download its files, flush.
 * Each step's object is created once and kept, so every Update passes the finished steps and stops
 * at the first unfinished one. Start drops all three for a new run.
 */
#include "assets/update/pre_download_operation.h"

#include "assets/update/update_traces.h"
#include "platform/base/device.h"
#include "platform/base/numbers.h"
#include "platform/packages/asset_manager.h"

namespace Assets::AssetUpdate {

using namespace Engine;

PreDownloadOperation::PreDownloadOperation(std::string_view package_name, std::string target_reversion)
    : package_(AssetManager::GetPackage(package_name)), target_version_(std::move(target_reversion)) {}

void PreDownloadOperation::Start() {
  OperationBase::Start();
  preparation_.reset();
  downloader_.reset();
  flush_.reset();
}

void PreDownloadOperation::Update() {
  if (!IsRunning()) {
    // The operation can end while its download is still going; the next Update then cancels it.
    if (IsDownloading()) downloader_->Cancel();
    return;
  }
  try {
    if (!preparation_) preparation_ = Deref(package_, "the package").PrepareVersion(target_version_);
    if (!HasSucceeded(*preparation_)) return;
    if (!downloader_) BeginDownload();
    if (!HasSucceeded(*downloader_)) return;
    if (!flush_) flush_ = preparation_->Flush();
    if (HasSucceeded(*flush_)) SetSuccess({});
  } catch (const Engine::Error& error) {
    SetFailure(-1, error.Message());
  }
}

bool PreDownloadOperation::HasSucceeded(const PackageOperation& step) {
  // False means either still working or failed; in both cases Update returns and goes no further.
  if (step.IsDone() && !step.Succeeded()) SetFailure(-1, step.ErrorText());
  return step.Succeeded();
}

void PreDownloadOperation::BeginDownload() {
  downloader_ = preparation_->CreateDownloader({.at_once = 6, .retries = 3});
  downloader_->progressed.Add(Guarded(this, [this](const DownloadProgress& progress) {
    if (DownloadProgressCallback) DownloadProgressCallback(progress);
  }));
  const auto megabytes = [](int64_t bytes, int32_t more) {
    // The division drops the fraction before the margin is added: a download of 50.9 MB counts as
    // 50 + 20 = 70, and 70.5 MB of free space counts as 70, which is just enough.
    return ToInt(static_cast<double>(bytes / MageBytes + more));
  };
  // total_size includes the margin, in the trace as well as in the comparison below.
  const UpdateTraces::Download download{.from = package_->ActiveVersion(),
                                        .to = target_version_,
                                        .file_count = downloader_->Progress().total_count,
                                        .total_size = megabytes(downloader_->Progress().total_bytes, RedundantMb),
                                        .available_size = megabytes(Device::FreeStorageBytes(), 0)};
  if (download.available_size < download.total_size) {
    UpdateTraces::TraceDownloadNoEnoughDisk(download);
    // No failure is set here; Update takes the outcome from the downloader.
    downloader_->Cancel();
  } else {
    UpdateTraces::TraceDownloadBegin(download);
    downloader_->Begin();
  }
}

}  // namespace Assets::AssetUpdate
