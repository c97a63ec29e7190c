#include "services/startup/initialize_sdk_operation.h"

#include "platform/base/device.h"
#include "platform/scene/time.h"

namespace Supports {

using namespace Engine;

namespace {

constexpr int32_t kConsentWaits = 3;

// The game server's codes for a session of the SDK that it does not accept.
bool NeedsNewSdkLogin(int32_t code) { return code == 1128 || code == 1129; }

template <class Op>
std::shared_ptr<Op> Performed() {
  const auto operation = std::make_shared<Op>();
  operation->Perform();
  return operation;
}

}  // namespace

// The permissions and the consent waits count for the object's whole life.
void InitializeSdkOperation::Start() {
  OperationBase::Start();
  state_ = State::TovikInit;
  install_ = ump_check_ = nullptr;
  login_ = nullptr;
  game_login_ = nullptr;
}

bool InitializeSdkOperation::Advance(Support& hub) {
  KQSdkProxy& proxy = *hub.SdkProxy();
  switch (state_) {
    case State::TovikInit: return Passed(install_, [&] { return proxy.InstallAsync(); }) && Enter(State::UmpCheck);
    case State::UmpCheck: return CheckConsent(proxy);
    case State::UmpRetry:
      ump_retry_delay_ -= Time::DeltaTime();
      if (ump_retry_delay_ <= 0) state_ = State::UmpCheck;
      return false;
    case State::iOS1: return Passed(tracking_, Performed<RequestIdfaTrackingOperation>) && Enter(State::iOS2);
    case State::iOS2:
      return Passed(notifications_, Performed<RequestNotificationOperation>) && Enter(State::TovikLogin);
    case State::TovikLogin: return Passed(login_, [&] { return proxy.KQLoginAsync(); }) && Enter(State::GameLogin);
    case State::TovikLogout:
      // Not before the next frame: the logout's own callback, later in this one, erases the proxy's login.
      if (Passed(logout_, [&] { return proxy.KQLogoutAsync(); })) {
        logout_ = nullptr;
        state_ = State::TovikLogin;
      }
      return false;
    case State::GameLogin: return LogInToGame(proxy);
  }
  return false;
}

// A failed check is not issued again. The SDK may still turn it into a success, so it is only looked at again.
bool InitializeSdkOperation::CheckConsent(KQSdkProxy& proxy) {
  if (!Ended(ump_check_, [&] { return proxy.UMPCheckAsync(); })) return false;
  if (ump_check_->IsSuccess()) {
    return Enter(Device::Platform() == RuntimePlatform::IPhonePlayer ? State::iOS1 : State::TovikLogin);
  }
  if (ump_retry_count_ == kConsentWaits) {
    SetFailure(*ump_check_, ump_check_->Error());
  } else {
    ++ump_retry_count_;
    ump_retry_delay_ = 1;
    state_ = State::UmpRetry;
  }
  return false;
}

bool InitializeSdkOperation::LogInToGame(KQSdkProxy& proxy) {
  if (!Ended(game_login_, [&] { return proxy.M3LoginAsync(TovikSession()); })) return false;
  if (!NeedsNewSdkLogin(game_login_->ErrorCode())) {
    game_login_->IsSuccess() ? SetSuccess({}) : SetFailure(*game_login_, game_login_->Error());
    return false;
  }
  proxy.KQLoginErase();
  game_login_ = nullptr;
  login_ = nullptr;
  return Enter(State::TovikLogout);
}

bool InitializeSdkOperation::Enter(State next) {
  state_ = next;
  return true;
}

}  // namespace Supports
