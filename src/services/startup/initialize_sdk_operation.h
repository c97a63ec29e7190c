// The SDK step: install, consent, on iOS two permissions, the account login and the game login.
#pragma once

#include "services/login/kq_sdk_proxy.h"
#include "services/startup/step_operation.h"

namespace Supports {

class InitializeSdkOperation final : public StepOperation {
 public:
  std::shared_ptr<brisvanegame::KQSession> TovikSession() const { return login_ ? login_->Session() : nullptr; }
  std::shared_ptr<M3LoginData> LoginData() const { return game_login_ ? game_login_->LoginData() : nullptr; }
  void Start() override;

 private:
  // The usual path is TovikInit, UmpCheck, on iOS also iOS1 and iOS2, then TovikLogin and
  // GameLogin. UmpRetry leads back to UmpCheck, and TovikLogout to TovikLogin.
  enum class State { TovikInit, UmpCheck, UmpRetry, iOS1, iOS2, TovikLogin, TovikLogout, GameLogin };

  bool Advance(Support& hub) override;
  bool CheckConsent(KQSdkProxy& proxy);
  bool LogInToGame(KQSdkProxy& proxy);
  // Returns true in every case, so that a passed check joined to it with && goes on in the same
  // frame.
  bool Enter(State next);

  State state_ = State::TovikInit;
  std::shared_ptr<OperationBase> install_;
  std::shared_ptr<OperationBase> ump_check_;
  std::shared_ptr<OperationBase> tracking_;
  std::shared_ptr<OperationBase> notifications_;
  std::shared_ptr<TovikLoginOperation> login_;
  std::shared_ptr<TovikLogoutOperation> logout_;
  std::shared_ptr<GameLoginOperation> game_login_;
  // Start does not reset it. It runs from 0 to 3: three failed looks each cost a wait, and the
  // fourth fails the step.
  int32_t ump_retry_count_ = 0;
  float ump_retry_delay_ = 0;
};

}  // namespace Supports
