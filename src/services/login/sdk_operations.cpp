#include "services/login/sdk_operations.h"

#include "core/kit/events/event_dispatcher.h"
#include "core/kit/logging/lumo_log.h"
#include "core/kit/network/io.h"
#include "core/kit/settings/applet.h"
#include "platform/base/checked.h"
#include "services/held_operation.h"
#include "services/sdk/kq_account.h"
#include "services/sdk/kq_help.h"
#include "services/sdk/kq_push.h"
#include "services/sdk/kq_sdk.h"
#include "services/sdk/kq_sdk_utils.h"

namespace Supports {

using namespace Engine;
using namespace brisvanegame;
using LumoKit::LumoLog;
using Match3::Core::EventDispatcher;

namespace {

using Payload = std::shared_ptr<EventArgs>;

// Below it are the failures of the transport; from it on, answers of the server.
constexpr int32_t kFirstHttpStatus = 100;

template <class T>
std::shared_ptr<T> FirstArgument(const Payload& payload) {
  const auto first = Deref(payload, "the event's payload").Get<std::shared_ptr<T>>(0);
  Deref(first, "the event's first argument");
  return first;
}

}  // namespace

void SdkEventOperation::SucceedOn(std::string event_name, Outcome outcome) {
  Listen(std::move(event_name), Guarded(this, [this, outcome](const std::string&, const Payload& payload) {
           SetSuccess(outcome ? outcome(payload) : Value());
         }));
}

void SdkEventOperation::FailOn(std::string event_name) {
  Listen(std::move(event_name), Guarded(this, [this](const std::string&, const Payload& payload) {
           SetFailure(FirstArgument<KQError>(payload));
         }));
}

void SdkEventOperation::Listen(std::string event_name, EventHandler handler) {
  EventDispatcher::Await(event_name, handler);
  handlers_.emplace_back(std::move(event_name), std::move(handler));
}

// The handlers go first, so that a callback which performs the operation again keeps the new ones.
void SdkEventOperation::Finish() {
  for (const auto& [name, handler] : std::exchange(handlers_, {})) EventDispatcher::Unregister(name, handler);
  OperationBase::Finish();
}

void TovikInitOperation::Start() {
  OperationBase::Start();
  SucceedOn("KQSdk_OnSdkInstallSuccess");
  FailOn("KQSdk_OnSdkInstallError");
  KQSdk::Instance().Install();
}

std::shared_ptr<KQSession> TovikLoginOperation::Session() const { return ResultOf<KQSession>(*this); }

void TovikLoginOperation::Start() {
  OperationBase::Start();
  try {
    AssetUpdate::IO::HttpGet(Match3::Applet::GameServer(), Bind<&TovikLoginOperation::OnProbeResult>(this));
  } catch (const Engine::Error& error) {
    SetFailure(-1, error.Message());
  }
}

void TovikLoginOperation::OnProbeResult(int32_t code, const std::string& data) {
  if (IsDone()) return;
  LumoLog::DebugFormat("sup/init/> prelogin test result:{0}", code);
  if (code != 0 && code < kFirstHttpStatus) return SetFailure(code, data);
  SucceedOn("KQAccount_OnLoginSuccess",
            [](const Payload& payload) { return ToValue(FirstArgument<KQSession>(payload)); });
  FailOn("KQAccount_OnLoginError");
  LumoLog::Debug("ovk/sdk/> TovikLogin: login begin.");
  try {
    KQAccount& account = KQAccount::Instance();
    account.Login(account.IsUserLoggedIn() ? KQAccountType::QVAccountTypeCache : KQAccountType::QVAccountTypeExpress);
  } catch (const std::exception& error) {
    SetFailure(-1, error.what());
  }
}

void TovikLogoutOperation::Start() {
  OperationBase::Start();
  SucceedOn("KQAccount_OnLogout");
  KQAccount::Instance().Logout();
}

std::shared_ptr<KQSession> TovikBindOperation::Session() const { return ResultOf<KQSession>(*this); }

void TovikBindOperation::Start() {
  OperationBase::Start();
  SucceedOn("KQAccount_OnBindOrLoginSuccess");
  FailOn("KQAccount_OnBindOrLoginError");
  KQAccount::Instance().BindOrLogin(account_type_);
}

void RequestIdfaTrackingOperation::Start() {
  OperationBase::Start();
  SucceedOn("KQSdkUtils_OnRequestIDFATrackingAuthorization");
  KQSdkUtils::Instance().RequestIDFATrackingAuthorization();
}

void RequestNotificationOperation::Start() {
  OperationBase::Start();
  SucceedOn("KQPush_OnNotificationAuthorizationStatus");
  KQPush::Instance().RequestInAppNotificationAuthorization();
}

void HelpshiftUnreadOperation::Start() {
  OperationBase::Start();
  SucceedOn("KQHelpshift_qvDidReceiveUnreadMessagesCount", [](const Payload& payload) {
    const Value count = Deref(payload, "the event's payload").Get(0);
    return count.Kind() == ValueKind::Integer ? count : Value(0);
  });
  KQHelpshift::Instance().RequestUnreadMessagesCount(true);
}

}  // namespace Supports
