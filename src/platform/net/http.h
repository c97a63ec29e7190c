// What an HTTP exchange is made of, and the blocking client. For the main thread, see web_request.h.
//
// Certificates and host names are always verified, against the system's roots or else the PEM file that the deployment
// setting "trustedCertificates" names. A redirect may lead to http and https only, and from https only to https. No
// content type is sent unless one is given. Only a GET or a HEAD is ever sent a second time unasked: any other request
// has a connection of its own.
#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "platform/base/bytes.h"
#include "platform/base/enum_names.h"

namespace Engine {

class CertificateHandler;
class DownloadHandler;

// Header fields in order. Names compare without regard to case; a value may be empty.
class HttpHeaders {
 public:
  using Field = std::pair<std::string, std::string>;

  HttpHeaders() = default;
  HttpHeaders(std::initializer_list<Field> fields);

  // Replaces a field of that name in its place. Raises ArgumentError for what could forge further fields.
  void Set(std::string_view name, std::string_view value);
  // For what was received: unchecked, and a repeated field's values are joined with commas.
  void Merge(std::string_view name, std::string_view value);
  std::optional<std::string> Get(std::string_view name) const;

  auto begin() const { return fields_.begin(); }
  auto end() const { return fields_.end(); }

 private:
  std::vector<Field> fields_;
};

// The numbers reach the scripts as result codes.
enum class WebResult { InProgress, Success, ConnectionError, ProtocolError, DataProcessingError };
LUMO_ENUM_NAMES(WebResult, InProgress, Success, ConnectionError, ProtocolError, DataProcessingError)

// Why there was a connection error. These numbers reach the scripts too.
enum class TransportFailure {
  None = 0,
  NameResolution = 1,
  Connect = 2,
  Receive = 3,
  Send = 4,
  Cancelled = 6,
  ConnectionClosed = 8,
  Trust = 9,
  SecureChannel = 10,
  Timeout = 14,
  Unknown = 16,
};

// A longer reply fails unless it goes to a file. The level server's list of all levels has tens of megabytes.
inline constexpr int64_t kMostBytesInMemory = 128 << 20;

struct HttpRequest {
  std::string method = "GET";
  std::string url;
  HttpHeaders headers;
  Bytes body;
  double timeout_seconds = 0;  // For the whole exchange; 0 for none.
  int32_t redirect_limit = 32;
  // It also times out once next to nothing has moved either way for about this long. Unless given, that is a minute, or
  // any time when there is a time-out.
  std::optional<int32_t> silence_seconds;
  // Lets "file://" and "jar:file://" addresses read local files. Never set it for an address that came in a reply.
  bool allow_files = false;
  // Takes the reply's body, which otherwise goes into the response.
  std::shared_ptr<DownloadHandler> download;
  std::shared_ptr<CertificateHandler> certificate;
};

struct HttpResponse {
  WebResult result = WebResult::InProgress;
  TransportFailure failure = TransportFailure::None;
  int32_t status = 0;  // 0 unless a whole reply came. From 400 on the result is a protocol error.
  HttpHeaders headers;
  Bytes body;
  std::string error;  // Empty on success. It never holds the address, which may be a secret.

  bool Ok() const { return result == WebResult::Success; }
};

// Blocks until the exchange ends, on any thread. Every failure is in the response: none is raised.
// `cancelled` is asked at least once a second.
HttpResponse Fetch(HttpRequest request, std::function<bool()> cancelled = {});

}  // namespace Engine
