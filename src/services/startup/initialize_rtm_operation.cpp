/*
 * Asks the proxy for a token and then for a login, and goes back for a forced token as long as the
 * login answers that the token is outdated.
 */
#include "services/startup/initialize_rtm_operation.h"

#include "core/kit/sdk_values/errors.h"

namespace Supports {

void InitializeRtmOperation::Start() {
  OperationBase::Start();
  state_ = State::Token;
  token_ = nullptr;
  login_ = nullptr;
}

bool InitializeRtmOperation::Advance(Support& hub) {
  RtmProxy& proxy = *hub.RtmProxy();
  if (state_ == State::Login) return LogIn(proxy);
  const bool force = state_ == State::Force;
  if (!Passed(token_, [&] { return proxy.TokenAsync(session_, force); })) return false;
  login_ = nullptr;
  state_ = State::Login;
  // After a forced token the login waits for the next frame, so a token refused again and again
  // cannot keep Update's loop spinning within one frame.
  return !force;
}

bool InitializeRtmOperation::LogIn(RtmProxy& proxy) {
  const auto ask = [&] { return proxy.LoginAsync(session_, TokenData() ? TokenData()->Token : std::nullopt); };
  if (!Ended(login_, ask)) return false;
  if (login_->ErrorCode() != Errors::M3RtmTokenOutdatedCode) {
    login_->IsSuccess() ? SetSuccess({}) : SetFailure(*login_, login_->Error());
    return false;
  }
  proxy.TokenErase();
  token_ = nullptr;
  state_ = State::Force;
  return true;
}

}  // namespace Supports
