// Brings a fixed list of bundles into the cache, from the server or, to unpack them, from the application.
// It waits for Begin, so that its totals can be looked at first. What has arrived stays when it fails.
// Downloaders that want the same bundle share its transfer, which goes on for as long as one of them waits for it.
#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "platform/base/event.h"
#include "platform/packages/manifest.h"
#include "platform/packages/package_operation.h"

namespace Engine {

class PackageStore;
class WebRequest;
struct BundleTransfer;

struct DownloadProgress {
  int32_t total_count = 0;
  int32_t current_count = 0;
  int64_t total_bytes = 0;
  int64_t current_bytes = 0;  // Those of transfers under way included; it falls back when one has to start again.
};

struct DownloadLimits {
  int32_t at_once = 6;
  int32_t retries = 3;  // For each file. Attempts go to the main and the fallback address by turns.
};

class Downloader final : public PackageOperation {
 public:
  enum class Source { Remote, BuiltIn };

  // Keeps those of `bundles` that are missing and that the source is meant to supply.
  Downloader(std::shared_ptr<PackageStore> store, std::vector<Bundle> bundles, Source source, DownloadLimits limits);

  // It first checks the cached bundles that it has left out, and the totals grow by any that are damaged. With nothing
  // to check or fetch it succeeds at once. A second call does nothing.
  void Begin();
  // Fails it, begun or not.
  void Cancel() { Fail("the download was cancelled"); }
  // Takes the transfers under way for silent: they go on at the other address, or fail if they have been there. That
  // also holds for the downloaders that share them.
  void GiveUpTransfers() { ++times_given_up_; }

  const DownloadProgress& Progress() const { return progress_; }
  // Raised whenever the figures change. A listener's error is logged.
  Event<DownloadProgress> progressed;

 private:
  void Enlist();
  Task<> Start();
  Task<> Work();
  Task<> Fetch(Bundle bundle);
  Task<> Watch(std::shared_ptr<BundleTransfer> transfer);
  bool IsWanted(const Bundle& bundle) const;
  std::shared_ptr<BundleTransfer> JoinOrStart(const Bundle& bundle, int32_t turn) const;
  void Report();

  std::shared_ptr<PackageStore> store_;
  std::vector<Bundle> left_out_;
  std::vector<Bundle> bundles_;
  Source source_;
  DownloadLimits limits_;
  DownloadProgress progress_;
  size_t next_ = 0;
  int32_t first_turn_ = 0;  // Of each file. It passes by an address that has fallen silent.
  int32_t times_given_up_ = 0;
};

}  // namespace Engine
