// An HTTP request of the main thread, moved on once a frame. It never completes inside the call that sends it.
//
//   const auto request = WebRequest::Get(url);
//   co_await request->Send();
//   if (request->Ok()) Use(request->Text());
//
// A request lives in a shared_ptr. One that nobody holds any more is abandoned. See http.h for what is verified.
#pragma once

#include <memory>
#include <optional>
#include <string>

#include "platform/net/handlers.h"
#include "platform/net/http.h"

namespace Engine {

class Transfer;
class WebClient;

class WebRequest : public std::enable_shared_from_this<WebRequest> {
 public:
  // With no download handler the reply's body is kept by the request itself.
  explicit WebRequest(std::string url = {}, std::string method = "GET", std::shared_ptr<DownloadHandler> download = {},
                      std::shared_ptr<RawUploadHandler> upload = {});
  virtual ~WebRequest();

  // These two have a buffer for the reply.
  static std::shared_ptr<WebRequest> Get(std::string url);
  static std::shared_ptr<WebRequest> Post(std::string url, Bytes body, std::optional<std::string> content_type = {});
  static std::shared_ptr<WebRequest> GetFile(std::string url, std::string path);

  // What is asked. Send takes a copy, so later changes have no effect.
  std::string url;
  std::string method;
  HttpHeaders headers;
  std::shared_ptr<RawUploadHandler> upload_handler;
  std::shared_ptr<DownloadHandler> download_handler;
  std::shared_ptr<CertificateHandler> certificate_handler;
  float timeout = 0;                       // Real seconds for the whole exchange. With 0, only silence times out.
  std::optional<int32_t> silence_seconds;  // See HttpRequest.
  int32_t redirect_limit = HttpRequest().redirect_limit;
  // Set it when the address came in a reply: "file://" and "jar:file://" then fail like any unknown scheme.
  bool remote_only = false;

  // Gives the request back, to be awaited. A second call raises InvalidOperationError.
  std::shared_ptr<WebRequest> Send();
  // Ends a request that is under way, at once, as a connection error.
  void Abort();

  bool IsDone() const { return Result() != WebResult::InProgress; }
  bool Ok() const { return Result() == WebResult::Success; }
  WebResult Result() const { return Response().result; }
  int32_t ResponseCode() const { return Response().status; }
  // Empty unless it failed.
  const std::string& ErrorText() const { return Response().error; }
  std::optional<std::string> GetResponseHeader(std::string_view name) const { return Response().headers.Get(name); }
  const HttpResponse& Response() const;
  // The reply's body, that of an error status too; empty when it went to a file.
  Bytes Data() const;
  std::string Text() const;

  int64_t DownloadedBytes() const;
  // From 0 to 1; 0 while the length is unknown.
  float DownloadProgress() const;

 private:
  const DownloadHandler* Receiver() const;

  std::shared_ptr<Transfer> transfer_;
  std::weak_ptr<WebClient> client_;
};

}  // namespace Engine
