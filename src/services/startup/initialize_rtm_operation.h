// The chat step: a token, then the login; and whenever the token is refused, a forced new one and the login again.
#pragma once

#include "services/chat/rtm_proxy.h"
#include "services/startup/step_operation.h"

namespace Supports {

class InitializeRtmOperation final : public StepOperation {
 public:
  explicit InitializeRtmOperation(std::shared_ptr<M3LoginData> session) : session_(std::move(session)) {}

  std::shared_ptr<M3TokenData> TokenData() const { return token_ ? token_->TokenData() : nullptr; }
  std::shared_ptr<Engine::ChatClient> Client() const { return login_ ? login_->Client() : nullptr; }
  void SetSession(std::shared_ptr<M3LoginData> session) { session_ = std::move(session); }
  void Start() override;

 private:
  enum class State { Token, Login, Force };

  bool Advance(Support& hub) override;
  bool LogIn(RtmProxy& proxy);

  State state_ = State::Token;
  std::shared_ptr<M3LoginData> session_;
  std::shared_ptr<RtmTokenOperation> token_;
  std::shared_ptr<RtmLoginOperation> login_;
};

}  // namespace Supports
