/*
 * Passes account calls to the platform SDK by name and sorts what comes back: Deliver raises an
 * event for three kinds of answer and leaves the others to the base class.
 */
#include "services/sdk/kq_account.h"

#include "services/sdk/sdk_answers.h"
#include "services/sdk/sdk_json.h"

namespace brisvanegame {

KQAccount& KQAccount::SetDelegate(std::shared_ptr<IDelegate> delegate) {
  RequireDelegate(std::move(delegate), " ");
  return *this;
}

bool KQAccount::IsUserLoggedIn() const { return FromNative<bool>(Forward("IsUserLoggedIn", NativeArguments())); }

void KQAccount::Login(KQAccountType type) { Forward("Login", NativeArguments(type)); }

void KQAccount::Logout() { Forward("Logout", NativeArguments()); }

void KQAccount::BindOrLogin(KQAccountType type) { Forward("BindOrLogin", NativeArguments(type)); }

void KQAccount::Deliver(const SdkAnswer& answer) {
  // The indexes must follow the order of the SDK's arguments: the error at 0, the account text at
  // 1.
  if (answer.Is("OnAccountInfo")) return OnAccountInfo.Invoke(answer.Get<SdkError>(0), answer.Get<SdkText>(1));
  if (answer.Is("OnEmailVerificationCode")) return OnEmailVerificationCode.Invoke(answer.Get<SdkError>(0));
  if (answer.Is("OnVerifySocialBinding")) return OnVerifySocialBinding.Invoke(answer.Get<SdkError>(0));
  SdkFacade::Deliver(answer);
}

}  // namespace brisvanegame
