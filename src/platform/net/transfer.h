// One exchange as libcurl sees it: what the blocking and the frame-stepped client share. Private to this library.
#pragma once

#include <functional>

#include <curl/curl.h>

#include "platform/base/files.h"
#include "platform/net/http.h"

namespace Engine {

struct Url;

// Whether the text may be a method or a header's name.
bool IsHttpToken(std::string_view text);

class Transfer {
 public:
  explicit Transfer(HttpRequest request) : request_(std::move(request)) {}
  Transfer(const Transfer&) = delete;
  Transfer& operator=(const Transfer&) = delete;
  ~Transfer();

  // Gives the handle to run. Null when there is none: the transfer has failed, or its address is a local file, of which
  // each call reads a further piece.
  CURL* Begin();
  void End(CURLcode code);
  void Fail(TransportFailure failure, std::string error);
  void RunBlocking(std::function<bool()> cancelled);

  CURL* Handle() const { return handle_; }
  const HttpRequest& Request() const { return request_; }
  HttpResponse& Response() { return response_; }
  int64_t ReceivedBytes() const { return received_; }

 private:
  void Configure(const Url& url);
  void ConfigureBody();
  void ConfigureRedirects();
  void ConfigureSilence();
  void ConfigureCertificateHandler();
  void UseOnlyNewConnections();
  void AddHeaderLine(const std::string& line);
  template <class Value>
  void Set(CURLoption option, Value value);

  void ReadOnFrom(const std::string& path);
  // Asked before the request goes out, and again after each redirect.
  bool MaySend();
  bool ReceiveHeaderLine(std::string_view line);
  bool ReceiveBody(std::string_view piece);
  void Conclude();

  HttpRequest request_;
  HttpResponse response_;
  CURL* handle_ = nullptr;
  CURLSH* own_pool_ = nullptr;
  std::unique_ptr<FileReader> local_file_;
  curl_slist* header_lines_ = nullptr;
  std::string status_line_;
  std::optional<std::string> processing_error_;
  int32_t header_fields_ = 0;
  int64_t received_ = 0;
  bool over_https_ = false;
  bool left_https_ = false;
  std::function<bool()> cancelled_;
};

}  // namespace Engine
