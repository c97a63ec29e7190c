// One request of the editor to an outside service, and the form in which all its clients answer.
#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <string_view>

#include "platform/base/bytes.h"
#include "platform/scene/task.h"

namespace Engine {
class WebRequest;
}

namespace Match3Editor {

struct ServerReply {
  static constexpr int32_t kUnreadable = -1;

  // For the error that is being handled.
  static ServerReply OfCurrentError();
  bool Ok() const { return code == 0; }

  // 0 for success. Else the HTTP status, the WebResult when no status came, the envelope's code, or kUnreadable.
  int32_t code = 0;
  Engine::Bytes payload;  // The result, or the failure's text.
  int32_t version = 0;    // After a save, the one that the server gave.
};

// The code of a request that failed.
int32_t FailureCodeOf(const Engine::WebRequest& request);

class EditWebRequest {
 public:
  static EditWebRequest NewGet(std::string url);
  static EditWebRequest NewPost(std::string url, std::optional<Engine::Bytes> upload);
  // For the services that speak JSON: a failure's log line shows the body as text. Only a POST sends it.
  static EditWebRequest NewJson(std::string method, std::string url, std::string json);

  EditWebRequest& SetHeader(std::string_view key, std::string_view value);
  // An empty token stands for the editor account's. With neither, no "X-Token" is sent.
  EditWebRequest& SetToken(std::string_view token = {});
  // A part of the address that no log line shows, not even as the server's echo.
  EditWebRequest& SetSecret(std::string secret);
  // Ends in a later frame, within ten minutes, and logs the outcome. Nothing is tried again.
  Engine::Task<ServerReply> Perform() const { return Send(*this); }

 private:
  explicit EditWebRequest(std::shared_ptr<Engine::WebRequest> request) : request_(std::move(request)) {}

  static Engine::Task<ServerReply> Send(EditWebRequest self);
  std::string DescribeUpload() const;
  std::string Masked(std::string_view line) const;

  std::shared_ptr<Engine::WebRequest> request_;
  bool is_json_ = false;
  std::string secret_;
};

}  // namespace Match3Editor
