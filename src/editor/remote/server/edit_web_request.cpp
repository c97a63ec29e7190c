/*
 * Builds web requests for the editor and sends them, turning what comes back into a ServerReply. A
 * request is made by one of the New functions, completed by the Set calls, and handed to Send,
 * which puts in its own download handler and time limits. SetSecret must come before Send, as the
 * result lines that Send logs are masked with that text.
 */
#include "editor/remote/server/edit_web_request.h"

#include <algorithm>

#include "editor/remote/server/et_server.h"
#include "platform/base/log.h"
#include "platform/base/numbers.h"
#include "platform/base/text.h"
#include "platform/net/web_request.h"
#include "platform/scene/waits.h"

namespace Match3Editor {

using namespace Engine;

namespace {

// The designer may be waiting under the overlay.
constexpr float kTimeoutSeconds = 600;
constexpr int32_t kSilenceSeconds = 60;

// Receives a body into room made for it once, and gives it away uncopied: a list of all levels has tens of megabytes.
struct WholeBody final : DownloadHandler {
  explicit WholeBody(const WebRequest& request) : request(request) {}

  void Receive(std::string_view piece) override {
    if (bytes.empty()) {
      // A missing or unreadable length counts as 0, and so does a negative one after the clamp.
      // The body then simply grows piece by piece.
      const int64_t length = TryParse<int64_t>(request.GetResponseHeader("Content-Length").value_or("")).value_or(0);
      // The length is only the server's word.
      bytes.reserve(static_cast<size_t>(std::clamp<int64_t>(length, 0, kMostBytesInMemory)));
    }
    bytes += piece;
  }
  // Part of a body is no answer.
  void Finish(const HttpResponse& response) override {
    // The body of a ProtocolError is kept, because Send uses it as the text of the failure.
    if (!response.Ok() && response.result != WebResult::ProtocolError) bytes = {};
  }

  const WebRequest& request;
  Bytes bytes;
};

}  // namespace

// To be called inside a catch block, since elsewhere there is no current exception to describe.
ServerReply ServerReply::OfCurrentError() { return {kUnreadable, ErrorMessage(std::current_exception())}; }

// The HTTP status if there was an answer, such as 404, else the number of the WebResult. Status 0
// is not passed on, because 0 is the code of a successful reply.
int32_t FailureCodeOf(const WebRequest& request) {
  return request.ResponseCode() != 0 ? request.ResponseCode() : static_cast<int32_t>(request.Result());
}

EditWebRequest EditWebRequest::NewGet(std::string url) { return EditWebRequest(WebRequest::Get(std::move(url))); }

EditWebRequest EditWebRequest::NewPost(std::string url, std::optional<Bytes> upload) {
  const auto request = WebRequest::Post(std::move(url), upload.value_or(""));
  // No upload differs from an empty one: without a value the handler is removed, while empty bytes
  // keep theirs.
  if (!upload) request->upload_handler = nullptr;
  return EditWebRequest(request);
}

EditWebRequest EditWebRequest::NewJson(std::string method, std::string url, std::string json) {
  // Only "POST" takes the json along. Any other method starts as a get and has its name put in
  // below.
  EditWebRequest made(method == "POST" ? WebRequest::Post(std::move(url), std::move(json), "application/json")
                                       : WebRequest::Get(std::move(url)));
  made.request_->method = std::move(method);
  made.is_json_ = true;
  return made;
}

EditWebRequest& EditWebRequest::SetHeader(std::string_view key, std::string_view value) {
  request_->headers.Set(key, value);
  return *this;
}

// An empty token stands for ETServer's own. If that is empty too, no header is set.
EditWebRequest& EditWebRequest::SetToken(std::string_view token) {
  const std::string chosen = token.empty() ? ETServer::GetAuthToken() : std::string(token);
  return chosen.empty() ? *this : SetHeader(ETServer::kTokenHeader, chosen);
}

EditWebRequest& EditWebRequest::SetSecret(std::string secret) {
  secret_ = std::move(secret);
  return *this;
}

std::string EditWebRequest::Masked(std::string_view line) const {
  // Hides the secret in both forms it can have in a line: "a&b" as it is, and "a%26b" as in an
  // address.
  return Text::Replace(Text::Replace(line, Text::PercentEncode(secret_), "***"), secret_, "***");
}

std::string EditWebRequest::DescribeUpload() const {
  const auto& upload = request_->upload_handler;
  if (is_json_) return "json= " + (upload ? upload->data : "");
  // Base64, since these uploads may be binary; json is logged as readable text.
  return "b64= " + (upload ? Text::ToBase64(upload->data) : "NULL");
}

// Takes the request by value, so that the coroutine owns it through the wait, whatever the caller
// does with its own.
Task<ServerReply> EditWebRequest::Send(EditWebRequest self) {
  WebRequest& request = *self.request_;
  const auto received = std::make_shared<WholeBody>(request);
  request.download_handler = received;
  request.timeout = kTimeoutSeconds;
  request.silence_seconds = kSilenceSeconds;
  co_await request.Send();
  // Moved out, so that a large body is not copied on its way into the reply.
  Bytes body = std::move(received->bytes);
  if (request.Ok()) {
    Log::Info(self.Masked(Format("<= {0} {1}, size={2}", request.ResponseCode(), request.url, body.size())));
    co_return ServerReply{0, std::move(body)};
  }
  if (request.ResponseCode() == 0) Log::Warning("The server did not answer: " + request.ErrorText());
  const int32_t code = FailureCodeOf(request);
  // Empty also when the transfer broke off, as Finish has then dropped the partial body.
  const std::string text = body.empty() ? "unknown error" : Text::Sanitise(body);
  Log::Error(self.Masked(Format("<= [{0}] {1} \n{2}\n{3}", code, request.url, text, self.DescribeUpload())));
  // For 401 the caller gets a fixed text; what the server wrote is only in the log.
  co_return ServerReply{code, code == 401 ? "Authentication failed." : text};
}

}  // namespace Match3Editor
