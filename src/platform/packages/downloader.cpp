#include "platform/packages/downloader.h"

#include "platform/base/log.h"
#include "platform/base/numbers.h"
#include "platform/base/text.h"
#include "platform/net/web_request.h"
#include "platform/packages/package_store.h"
#include "platform/scene/waits.h"

namespace Engine {
namespace {

// After both addresses have failed.
constexpr float kRetryPauseSeconds = 0.5f;

}  // namespace

struct BundleTransfer {
  std::shared_ptr<WebRequest> request;
  int32_t turn = 0;  // Chooses the address: see PackageStore::RemoteUrl.
  bool given_up = false;
};

Downloader::Downloader(std::shared_ptr<PackageStore> store, std::vector<Bundle> bundles, Source source,
                       DownloadLimits limits)
    : store_(std::move(store)), left_out_(std::move(bundles)), source_(source), limits_(limits) {
  if (limits.at_once < 1 || limits.retries < 0)
    throw OutOfRangeError("a download needs at least one transfer and one attempt");
  Enlist();
}

void Downloader::Enlist() {
  for (Bundle& bundle : std::exchange(left_out_, {})) {
    const bool wanted = IsWanted(bundle);
    if (wanted) progress_.total_bytes += bundle.size;
    (wanted ? bundles_ : left_out_).push_back(std::move(bundle));
  }
  progress_.total_count = Narrow<int32_t>(bundles_.size());
}

bool Downloader::IsWanted(const Bundle& bundle) const {
  if (source_ == Source::Remote) return store_->NeedsDownload(bundle);
  return store_->Mode() == PlayMode::Host && store_->IsBuiltIn(bundle) && !store_->IsCached(bundle);
}

void Downloader::Begin() {
  if (Status() == PackageStatus::None) Own(Start());
}

Task<> Downloader::Start() {
  try {
    co_await store_->CheckCached(left_out_);
    Enlist();
  } catch (...) {
    Fail(ErrorMessage(std::current_exception()));
    co_return;
  }
  if (bundles_.empty()) Succeed();
  for (int32_t worker = 0; worker < limits_.at_once && next_ < bundles_.size(); ++worker) Own(Work());
}

Task<> Downloader::Work() {
  while (!IsDone() && next_ < bundles_.size()) {
    const Bundle& bundle = bundles_[next_++];
    try {
      co_await Fetch(bundle);
    } catch (...) {
      Fail(Format("cannot fetch the bundle of \"{0}\": {1}", bundle.name, ErrorMessage(std::current_exception())));
      co_return;
    }
    ++progress_.current_count;
    progress_.current_bytes += bundle.size;
    Report();
    if (progress_.current_count == progress_.total_count) Succeed();
  }
}

// Another downloader may bring the bundle meanwhile, hence the question before each attempt.
Task<> Downloader::Fetch(Bundle bundle) {
  for (int32_t attempts = 0, turn = first_turn_; IsWanted(bundle);) {
    const auto transfer = JoinOrStart(bundle, turn);
    const auto& request = transfer->request;
    co_await Watch(transfer);
    if (request->Ok()) co_return;
    turn = transfer->turn + 1;
    const bool silent = !request->IsDone() || request->Response().failure == TransportFailure::Timeout;
    if (silent) first_turn_ = turn;
    attempts += silent ? 2 : 1;  // Silence has cost as much time as many refusals.
    if (attempts > limits_.retries) throw IoError(silent ? "timeout" : request->ErrorText());
    if (turn % 2 == 0) co_await RealSeconds(kRetryPauseSeconds);
  }
}

// What one downloader gives up, all leave. Otherwise a line that recovers would bring the bundle twice.
Task<> Downloader::Watch(std::shared_ptr<BundleTransfer> transfer) {
  int64_t counted = 0;
  const auto& request = transfer->request;
  for (const int32_t before = times_given_up_; !request->IsDone() && !transfer->given_up; co_await NextFrame()) {
    if (request->DownloadedBytes() > counted) {
      progress_.current_bytes += request->DownloadedBytes() - counted;
      counted = request->DownloadedBytes();
      Report();
    }
    if (times_given_up_ != before) transfer->given_up = true;
  }
  progress_.current_bytes -= counted;
}

std::shared_ptr<BundleTransfer> Downloader::JoinOrStart(const Bundle& bundle, int32_t turn) const {
  std::weak_ptr<BundleTransfer>& latest = store_->LatestTransfer(bundle);
  if (const auto running = latest.lock(); running && !running->request->IsDone() && !running->given_up) return running;

  const bool remote = source_ == Source::Remote;
  const std::string url = remote ? store_->RemoteUrl(bundle.FileName(), turn)
                                 : "file://" + Text::PercentEncode(store_->BuiltInPath(bundle), "/");
  // With no time-out: a large bundle may take any time, and the transport ends a transfer that falls silent.
  const auto request = std::make_shared<WebRequest>(url, "GET", store_->MakeReceiver(bundle));
  request->remote_only = remote;
  const auto transfer = std::make_shared<BundleTransfer>(request->Send(), turn);
  latest = transfer;
  return transfer;
}

void Downloader::Report() {
  CatchAndLog([&] { progressed.Invoke(progress_); });
}

}  // namespace Engine
