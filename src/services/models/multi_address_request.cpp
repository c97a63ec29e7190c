#include "services/models/multi_address_request.h"

#include "platform/base/format.h"
#include "platform/net/url.h"
#include "platform/scene/waits.h"
#include "services/support.h"

namespace Supports {

using namespace Engine;

Task<> MultiAddressRequest::StartRequest() {
  for (size_t i = 0; i < urls_.size() && !cancelled_; ++i) {
    request_ = nullptr;
    const std::string attempt = Format("attempt={0}/{1}", i + 1, urls_.size());
    const std::optional<Url> url = Url::TryParse(urls_[i]);
    if (!url) {
      error_ = "Invalid platform config address";
      Support::ReportDiagnostic("platform-address-invalid", attempt);
      continue;
    }
    if (!Send(urls_[i], url->host, attempt)) continue;
    co_await request_;
    if (cancelled_ || request_->Ok()) break;
    error_ = request_->ErrorText();
    Support::ReportDiagnostic("platform-address-failed", Format("host={0} {1} code={2} error={3}", url->host, attempt,
                                                                request_->ResponseCode(), error_));
  }
}

bool MultiAddressRequest::Send(const std::string& url, const std::string& host, const std::string& attempt) {
  try {
    request_ = WebRequest::Post(url, post_json_, "application/json");
    request_->timeout = RequestTimeoutSeconds;
    error_.reset();
    Support::ReportDiagnostic("platform-request", Format("host={0} {1}", host, attempt));
    request_->Send();
    return true;
  } catch (const Engine::Error& error) {
    error_ = error.Message();
    Support::ReportDiagnostic("platform-address-start", "host=" + host, std::current_exception());
    return false;
  }
}

void MultiAddressRequest::Cancel() {
  cancelled_ = true;
  if (request_) request_->Abort();
}

}  // namespace Supports
