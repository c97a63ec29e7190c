#include "platform/net/web_client.h"

#include <algorithm>
#include <limits>
#include <utility>

#include "platform/base/clock.h"
#include "platform/net/curl_handles.h"
#include "platform/net/transfer.h"
#include "platform/scene/world.h"

namespace Engine {
namespace {

// Each round reads what the ready sockets have, which on a fast line can be megabytes. This bounds the share of a frame
// that a download takes.
constexpr int kRoundsPerStep = 8;

bool HasEnded(Transfer& transfer) { return transfer.Response().result != WebResult::InProgress; }

struct WorldClient {
  WorldClient() {
    World::OnPhase(Phase::Network, [this] { client->Step(); });
  }

  const std::shared_ptr<WebClient> client = std::make_shared<WebClient>();
};

}  // namespace

const std::shared_ptr<WebClient>& WebClient::OfWorld() { return World::Get<WorldClient>().client; }

WebClient::WebClient() : multi_(NewCurlMultiHandle()) {}

WebClient::~WebClient() {
  for (const Running& running : std::exchange(running_, {})) Abort(*running.transfer);
  curl_multi_cleanup(multi_);
}

void WebClient::Start(std::shared_ptr<Transfer> transfer) {
  const double timeout = transfer->Request().timeout_seconds;
  const double deadline = timeout > 0 ? Clock::RealSeconds() + timeout : std::numeric_limits<double>::infinity();
  running_.push_back({std::move(transfer), deadline});
}

void WebClient::Abort(Transfer& transfer) {
  if (HasEnded(transfer)) return;
  if (transfer.Handle()) curl_multi_remove_handle(multi_, transfer.Handle());
  transfer.Fail(TransportFailure::Cancelled, "Request aborted");
  std::erase_if(running_, [&](const Running& running) { return running.transfer.get() == &transfer; });
}

void WebClient::Step() {
  if (!IsBusy()) return;
  BeginWaiting();
  Exchange();
  EndFinished();
  EndOverdue();
  std::erase_if(running_, [](const Running& running) { return HasEnded(*running.transfer); });
}

void WebClient::WaitForTraffic(double seconds) {
  if (!IsBusy()) return;
  BeginWaiting();
  // No socket will announce a local file or a bad address.
  if (std::ranges::any_of(running_, [](const Running& running) { return !running.transfer->Handle(); })) return;
  curl_multi_poll(multi_, nullptr, 0, static_cast<int>(seconds * 1000), nullptr);
}

void WebClient::BeginWaiting() {
  for (const Running& running : running_) {
    if (running.transfer->Handle() || HasEnded(*running.transfer)) continue;
    if (CURL* handle = running.transfer->Begin()) {
      curl_easy_setopt(handle, CURLOPT_PRIVATE, running.transfer.get());
      curl_multi_add_handle(multi_, handle);
    }
  }
}

void WebClient::Exchange() {
  int ready = 1;
  for (int round = 0; round < kRoundsPerStep && ready > 0; ++round) {
    int unfinished = 0;
    curl_multi_perform(multi_, &unfinished);
    curl_multi_poll(multi_, nullptr, 0, 0, &ready);
  }
}

void WebClient::EndFinished() {
  int left = 0;
  while (const CURLMsg* message = curl_multi_info_read(multi_, &left)) {
    const CURLcode code = message->data.result;
    Transfer* transfer = nullptr;
    curl_easy_getinfo(message->easy_handle, CURLINFO_PRIVATE, &transfer);
    curl_multi_remove_handle(multi_, transfer->Handle());
    transfer->End(code);
  }
}

// Deadlines follow the host's clock and not libcurl's, so that a test can move time on.
void WebClient::EndOverdue() {
  const double now = Clock::RealSeconds();
  for (const auto& [transfer, deadline] : running_) {
    if (HasEnded(*transfer) || now < deadline) continue;
    curl_multi_remove_handle(multi_, transfer->Handle());
    transfer->Fail(TransportFailure::Timeout, "Request timeout");
  }
}

}  // namespace Engine
