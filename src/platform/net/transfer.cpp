#include "platform/net/transfer.h"

#include <algorithm>
#include <cmath>

#include "platform/base/errors.h"
#include "platform/base/files.h"
#include "platform/base/log.h"
#include "platform/base/numbers.h"
#include "platform/base/text.h"
#include "platform/net/certificate_handler.h"
#include "platform/net/curl_handles.h"
#include "platform/net/handlers.h"
#include "platform/net/url.h"

namespace Engine {
namespace {

// The frame-stepped client reads only so often, so each read takes much.
constexpr long kReadBufferSize = 256 * 1024;
constexpr int32_t kSilenceSeconds = 60;
// In bytes a second. What is slower counts as silent.
constexpr long kTrickle = 100;
// Fields are found by walking, so a flood of them would hold the frame for seconds.
constexpr int32_t kMostHeaderFields = 500;
// Several files may be read in one frame, and hashed and written besides.
constexpr size_t kPieceOfLocalFile = 1 << 20;

TransportFailure FailureOf(CURLcode code) {
  switch (code) {
    case CURLE_COULDNT_RESOLVE_HOST: return TransportFailure::NameResolution;
    case CURLE_COULDNT_CONNECT: return TransportFailure::Connect;
    case CURLE_RECV_ERROR: return TransportFailure::Receive;
    case CURLE_SEND_ERROR: return TransportFailure::Send;
    case CURLE_ABORTED_BY_CALLBACK: return TransportFailure::Cancelled;
    case CURLE_GOT_NOTHING:
    case CURLE_PARTIAL_FILE: return TransportFailure::ConnectionClosed;
    case CURLE_PEER_FAILED_VERIFICATION: return TransportFailure::Trust;
    case CURLE_SSL_CONNECT_ERROR: return TransportFailure::SecureChannel;
    case CURLE_OPERATION_TIMEDOUT: return TransportFailure::Timeout;
    default: return TransportFailure::Unknown;
  }
}

}  // namespace

bool IsHttpToken(std::string_view text) { return !text.empty() && Text::PercentEncode(text, "!#$%&'*+^`|") == text; }

Transfer::~Transfer() {
  curl_easy_cleanup(handle_);
  curl_share_cleanup(own_pool_);
  curl_slist_free_all(header_lines_);
}

CURL* Transfer::Begin() {
  try {
    if (const auto path = LocalPathOf(request_.url); path && request_.allow_files) {
      ReadOnFrom(*path);
      return nullptr;
    }
    const auto url = Url::TryParse(request_.url);
    if (!url) throw ArgumentError("The address is not an http or https URL");
    if (!IsHttpToken(request_.method)) throw ArgumentError("The method is malformed");
    Configure(*url);
    return handle_;
  } catch (const Error& error) {
    Fail(TransportFailure::Unknown, error.Message());
    return nullptr;
  }
}

void Transfer::End(CURLcode code) {
  if (left_https_) return Fail(TransportFailure::SecureChannel, "A redirect from https to http was refused");
  if (code != CURLE_OK && !processing_error_) return Fail(FailureOf(code), curl_easy_strerror(code));
  long status = 0;
  curl_easy_getinfo(handle_, CURLINFO_RESPONSE_CODE, &status);
  response_.status = static_cast<int32_t>(status);
  Conclude();
}

void Transfer::Fail(TransportFailure failure, std::string error) {
  response_ = {.result = WebResult::ConnectionError, .failure = failure, .error = std::move(error)};
  if (request_.download) CatchAndLog([&] { request_.download->Finish(response_); });
}

void Transfer::RunBlocking(std::function<bool()> cancelled) {
  while (!Begin()) {
    if (response_.result != WebResult::InProgress) return;
  }
  if (request_.timeout_seconds > 0) Set(CURLOPT_TIMEOUT_MS, long{ToInt(std::ceil(request_.timeout_seconds * 1000))});
  if (cancelled) {
    cancelled_ = std::move(cancelled);
    Set(CURLOPT_NOPROGRESS, 0L);
    Set(CURLOPT_XFERINFODATA, this);
    Set<curl_xferinfo_callback>(CURLOPT_XFERINFOFUNCTION, [](void* self, auto...) -> int {
      bool stop = true;
      CatchAndLog([&] { stop = static_cast<Transfer*>(self)->cancelled_(); });
      return stop;
    });
  }
  End(curl_easy_perform(handle_));
}

template <class Value>
void Transfer::Set(CURLoption option, Value value) {
  CheckCurl(curl_easy_setopt(handle_, option, value));
}

void Transfer::Configure(const Url& url) {
  handle_ = NewCurlHandle();
  Set(CURLOPT_URL, EscapeUrl(request_.url).c_str());
  Set(CURLOPT_PROTOCOLS_STR, "http,https");
  Set(CURLOPT_BUFFERSIZE, kReadBufferSize);
  if (url.IsLoopback()) Set(CURLOPT_PROXY, "");

  Set(CURLOPT_HEADERDATA, this);
  Set<curl_write_callback>(CURLOPT_HEADERFUNCTION, [](char* data, size_t, size_t size, void* self) -> size_t {
    bool taken = false;
    CatchAndLog([&] { taken = static_cast<Transfer*>(self)->ReceiveHeaderLine({data, size}); });
    return taken ? size : 0;
  });
  Set(CURLOPT_WRITEDATA, this);
  Set<curl_write_callback>(CURLOPT_WRITEFUNCTION, [](char* data, size_t, size_t size, void* self) -> size_t {
    return static_cast<Transfer*>(self)->ReceiveBody({data, size}) ? size : 0;
  });

  // To libcurl "Name;" is a field with an empty value, and "Name:" takes away a field of its own.
  for (const auto& [name, value] : request_.headers)
    AddHeaderLine(Text::IsBlank(value) ? name + ";" : name + ": " + value);
  for (const std::string name : {"Content-Type", "Expect"}) {
    if (!request_.headers.Get(name)) AddHeaderLine(name + ":");
  }
  Set(CURLOPT_HTTPHEADER, header_lines_);
  ConfigureBody();
  ConfigureRedirects();
  if (request_.silence_seconds || request_.timeout_seconds <= 0) ConfigureSilence();
  // When a connection that was used before closes with no reply, libcurl sends the request again, although the server
  // may have acted on it.
  if (request_.method != "GET" && request_.method != "HEAD") UseOnlyNewConnections();
  if (request_.certificate) ConfigureCertificateHandler();
}

void Transfer::ConfigureBody() {
  const std::string& method = request_.method;
  if (method == "HEAD") return Set(CURLOPT_NOBODY, 1L);
  if (method == "GET" && request_.body.empty()) return;
  if (method != "POST") Set(CURLOPT_CUSTOMREQUEST, method.c_str());
  Set(CURLOPT_POSTFIELDSIZE_LARGE, static_cast<curl_off_t>(request_.body.size()));
  Set(CURLOPT_POSTFIELDS, request_.body.data());
}

void Transfer::ConfigureRedirects() {
  Set(CURLOPT_REDIR_PROTOCOLS_STR, "http,https");
  Set(CURLOPT_FOLLOWLOCATION, 1L);
  Set(CURLOPT_MAXREDIRS, long{std::max(request_.redirect_limit, 0)});
  // Only a POST turns into a GET. Any other method stays, and libcurl would send it on without its body.
  if (request_.method != "POST") Set(CURLOPT_POSTREDIR, long{CURL_REDIR_POST_301 | CURL_REDIR_POST_302});
  Set(CURLOPT_PREREQDATA, this);
  Set<curl_prereq_callback>(CURLOPT_PREREQFUNCTION, [](void* self, auto...) -> int {
    return static_cast<Transfer*>(self)->MaySend() ? CURL_PREREQFUNC_OK : CURL_PREREQFUNC_ABORT;
  });
}

// A list of protocols would not do: a chain of redirects may begin with http and reach https on its way.
bool Transfer::MaySend() {
  const char* address = nullptr;
  curl_easy_getinfo(handle_, CURLINFO_EFFECTIVE_URL, &address);
  const bool secure = address && Text::StartsWithIgnoreCase(address, "https:");
  left_https_ = std::exchange(over_https_, secure) && !secure;
  return !left_https_;
}

void Transfer::ConfigureSilence() {
  const long seconds = request_.silence_seconds.value_or(kSilenceSeconds);
  Set(CURLOPT_CONNECTTIMEOUT, seconds);
  Set(CURLOPT_LOW_SPEED_TIME, seconds);
  Set(CURLOPT_LOW_SPEED_LIMIT, kTrickle);
}

// A pool of its own, in which nothing is left. CURLOPT_FRESH_CONNECT would not hold after a redirect.
void Transfer::UseOnlyNewConnections() {
  if (own_pool_) return;
  own_pool_ = curl_share_init();
  if (curl_share_setopt(own_pool_, CURLSHOPT_SHARE, CURL_LOCK_DATA_CONNECT) != CURLSHE_OK) CheckCurl(CURLE_FAILED_INIT);
  Set(CURLOPT_SHARE, own_pool_);
  Set(CURLOPT_FORBID_REUSE, 1L);
}

void Transfer::ConfigureCertificateHandler() {
  // The handler is asked during a full handshake only.
  UseOnlyNewConnections();
  Set(CURLOPT_SSL_SESSIONID_CACHE, 0L);
  Set(CURLOPT_SSL_CTX_DATA, request_.certificate.get());
  Set<curl_ssl_ctx_callback>(CURLOPT_SSL_CTX_FUNCTION, [](CURL*, void* connection, void* handler) {
    static_cast<CertificateHandler*>(handler)->Attach(static_cast<ssl_ctx_st*>(connection));
    return CURLE_OK;
  });
}

void Transfer::AddHeaderLine(const std::string& line) {
  header_lines_ = curl_slist_append(header_lines_, line.c_str());
}

void Transfer::ReadOnFrom(const std::string& path) {
  if (!local_file_) {
    if (!Files::Exists(path)) {
      response_.status = 404;
      status_line_ = "HTTP/1.1 404 Not Found";
      return Conclude();
    }
    local_file_ = std::make_unique<FileReader>(path);
    response_.headers.Merge("Content-Length", ToText(Files::Size(path)));
  }
  Bytes piece(kPieceOfLocalFile, '\0');
  piece.resize(local_file_->Read(piece));
  if (ReceiveBody(piece) && piece.size() == kPieceOfLocalFile) return;
  response_.status = 200;
  Conclude();
}

bool Transfer::ReceiveHeaderLine(std::string_view line) {
  line = Text::Trim(line, " \t\r\n");
  if (line.starts_with("HTTP/")) {
    // Each redirect has headers of its own; the last reply's count.
    status_line_ = line;
    response_.headers = {};
    header_fields_ = 0;
    // "See Other" asks for a GET, but libcurl would keep a method that it was given by name.
    if (Text::SplitOnce(line, " ").second.starts_with("303")) Set<const char*>(CURLOPT_CUSTOMREQUEST, nullptr);
  } else if (++header_fields_ > kMostHeaderFields) {
    processing_error_ = "The reply has too many header fields";
  } else if (!line.empty()) {
    const auto [name, value] = Text::SplitOnce(line, ":");
    response_.headers.Merge(name, Text::TrimStart(value, " \t"));
  }
  return !processing_error_;
}

bool Transfer::ReceiveBody(std::string_view piece) {
  if (processing_error_) return false;
  const auto& download = request_.download;
  curl_off_t announced = 0;
  curl_easy_getinfo(handle_, CURLINFO_CONTENT_LENGTH_DOWNLOAD_T, &announced);
  try {
    received_ += std::ssize(piece);
    if (std::max<int64_t>(announced, received_) > kMostBytesInMemory && !(download && download->GoesToFile())) {
      throw FormatError("The reply is too long");
    }
    if (download) {
      download->Receive(piece);
    } else {
      response_.body += piece;
    }
  } catch (...) {
    processing_error_ = ErrorMessage(std::current_exception());
  }
  return !processing_error_;
}

void Transfer::Conclude() {
  const auto settle = [&](WebResult result, std::string error) {
    response_.result = result;
    response_.error = std::move(error);
  };
  if (response_.status >= 400) {
    settle(WebResult::ProtocolError, status_line_);
  } else {
    settle(processing_error_ ? WebResult::DataProcessingError : WebResult::Success, processing_error_.value_or(""));
  }
  try {
    if (request_.download) request_.download->Finish(response_);
  } catch (...) {
    if (response_.Ok()) settle(WebResult::DataProcessingError, ErrorMessage(std::current_exception()));
  }
}

}  // namespace Engine
