// The platform SDK's accounts. The further operations, which only scripts call, are in script_operations.cpp.
#pragma once

#include "platform/base/event.h"
#include "services/sdk/sdk_facade.h"

namespace brisvanegame {

class KQAccount final : public Facade<KQAccount, Engine::SdkModule::Account> {
 public:
  KQAccount& SetDelegate(std::shared_ptr<IDelegate> delegate);

  bool IsUserLoggedIn() const;
  // Answers OnLoginSuccess or OnLoginError.
  void Login(KQAccountType type);
  // Answers OnLogout.
  void Logout();
  // Answers OnBindOrLoginSuccess, OnBindOrLoginError or OnBindOrLoginWithAgainConfirm.
  void BindOrLogin(KQAccountType type);

  // These answers come here, and not to the delegate.
  Engine::Event<SdkError /*error*/, SdkText /*account_info*/> OnAccountInfo;
  Engine::Event<SdkError> OnEmailVerificationCode;
  Engine::Event<SdkError> OnVerifySocialBinding;

 private:
  void Deliver(const SdkAnswer& answer) override;
};

}  // namespace brisvanegame
