#include "platform/net/web_request.h"

#include "platform/base/errors.h"
#include "platform/base/mathf.h"
#include "platform/base/numbers.h"
#include "platform/net/transfer.h"
#include "platform/net/web_client.h"

namespace Engine {

WebRequest::WebRequest(std::string url, std::string method, std::shared_ptr<DownloadHandler> download,
                       std::shared_ptr<RawUploadHandler> upload)
    : url(std::move(url)),
      method(std::move(method)),
      upload_handler(std::move(upload)),
      download_handler(std::move(download)) {}

WebRequest::~WebRequest() { Abort(); }

std::shared_ptr<WebRequest> WebRequest::Get(std::string url) {
  return std::make_shared<WebRequest>(std::move(url), "GET", std::make_shared<BufferDownloadHandler>());
}

std::shared_ptr<WebRequest> WebRequest::Post(std::string url, Bytes body, std::optional<std::string> content_type) {
  return std::make_shared<WebRequest>(std::move(url), "POST", std::make_shared<BufferDownloadHandler>(),
                                      std::make_shared<RawUploadHandler>(std::move(body), std::move(content_type)));
}

std::shared_ptr<WebRequest> WebRequest::GetFile(std::string url, std::string path) {
  return std::make_shared<WebRequest>(std::move(url), "GET", std::make_shared<FileDownloadHandler>(std::move(path)));
}

std::shared_ptr<WebRequest> WebRequest::Send() {
  if (transfer_) throw InvalidOperationError("the request has been sent already");
  HttpRequest request{.method = method,
                      .url = url,
                      .headers = headers,
                      .timeout_seconds = timeout,
                      .redirect_limit = redirect_limit,
                      .silence_seconds = silence_seconds,
                      .allow_files = !remote_only,
                      .download = download_handler ? download_handler : std::make_shared<BufferDownloadHandler>(),
                      .certificate = certificate_handler};
  if (upload_handler) {
    request.body = upload_handler->data;
    if (upload_handler->content_type && !headers.Get("Content-Type")) {
      request.headers.Set("Content-Type", *upload_handler->content_type);
    }
  }
  const std::shared_ptr<WebClient>& client = WebClient::OfWorld();
  transfer_ = std::make_shared<Transfer>(std::move(request));
  client_ = client;
  client->Start(transfer_);
  return shared_from_this();
}

void WebRequest::Abort() {
  if (const auto client = client_.lock()) client->Abort(*transfer_);
}

const HttpResponse& WebRequest::Response() const {
  static const HttpResponse unsent;
  return transfer_ ? transfer_->Response() : unsent;
}

const DownloadHandler* WebRequest::Receiver() const {
  return transfer_ ? transfer_->Request().download.get() : nullptr;
}
Bytes WebRequest::Data() const { return Receiver() ? Receiver()->Data() : Bytes(); }
std::string WebRequest::Text() const { return Receiver() ? Receiver()->Text() : std::string(); }

int64_t WebRequest::DownloadedBytes() const { return transfer_ ? transfer_->ReceivedBytes() : 0; }

float WebRequest::DownloadProgress() const {
  if (IsDone()) return 1;
  const float length = TryParse<float>(GetResponseHeader("Content-Length").value_or("")).value_or(0);
  return Mathf::InverseLerp(0, length, static_cast<float>(DownloadedBytes()));
}

}  // namespace Engine
