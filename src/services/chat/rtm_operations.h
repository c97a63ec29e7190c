// The two steps onto the chat service: a token from the game server, and the login with it. Each is performed once.
#pragma once

#include "core/kit/operations/operation_base.h"
#include "platform/scene/main_thread.h"
#include "platform/vendor/chat/chat_client.h"

namespace Supports {

struct M3AheadResp;
struct M3LoginData;

inline constexpr double kRtmConnectTimeoutSeconds = 16;

struct M3TokenData {
  M3TokenData() = default;
  // Raises FormatError for bytes that are no token reply.
  explicit M3TokenData(std::string_view bin);
  static bool TryParse(const std::optional<std::string>& bin, std::shared_ptr<M3TokenData>& data);

  uint64_t Id = 0;
  std::optional<std::string> Token;
  bool IsProfanity = false;
  std::optional<std::string> Content;
  std::optional<std::string> Profanity;
};

class RtmTokenOperation final : public OperationBase {
 public:
  // `force` asks for a new token in place of the current one.
  RtmTokenOperation(std::shared_ptr<M3LoginData> session, bool force) : session_(std::move(session)), force_(force) {}

  std::shared_ptr<M3TokenData> TokenData() const;
  void Start() override;

 private:
  void OnResponse(int32_t code, const M3AheadResp* reply);

  std::shared_ptr<M3LoginData> session_;
  bool force_;
};

// Fails with Errors::M3RtmTokenOutdated when the token is refused. The client stays with the operation afterwards.
class RtmLoginOperation final : public OperationBase {
 public:
  RtmLoginOperation(std::string end_point, int32_t project_id, std::optional<std::string> open_id,
                    std::optional<std::string> token, std::shared_ptr<Engine::ChatProcessor> processor);

  const std::shared_ptr<Engine::ChatClient>& Client() const { return client_; }
  int64_t ResultUid() const { return result_uid_; }
  bool ResultAuth() const { return result_auth_; }
  int32_t ResultError() const { return result_error_; }
  void Start() override;

 private:
  void LoginOnLibraryThread(Engine::ChatLibrary& library);
  void LoginCallback(int64_t uid, bool authenticated, int32_t error);
  // With `error` as its Error, but `info` as its text.
  void FailWith(std::shared_ptr<brisvanegame::KQError> error, std::string info);
  std::string Target() const;

  std::string end_point_;
  int32_t project_id_;
  std::string open_id_;
  std::string token_;
  std::shared_ptr<Engine::ChatProcessor> processor_;
  Engine::MainThread main_thread_;
  int64_t uid_ = 0;
  std::shared_ptr<Engine::ChatClient> client_;
  int64_t result_uid_ = 0;
  bool result_auth_ = false;
  int32_t result_error_ = 0;
};

}  // namespace Supports
