// Install, accounts and the game login. Consent and the help desks are in the files beside this one.

#include "services/login/kq_sdk_proxy.h"

#include "core/kit/events/m3_events.h"
#include "core/kit/logging/lumo_log.h"
#include "platform/base/checked.h"
#include "platform/scene/time.h"
#include "services/models/rtconf_model.h"
#include "services/sdk/kq_analytics.h"
#include "services/sdk/kq_help.h"
#include "services/sdk/kq_sdk.h"
#include "services/support.h"

namespace Supports {

using namespace Engine;
using namespace brisvanegame;
using LumoKit::LumoLog;
using LumoKit::Operation;

void KQSdkProxy::RegisterCallbacks() {
  // Removes the handlers of an earlier call, so that registering twice does not make each help
  // desk event arrive twice.
  UnregisterCallbacks();
  callbacks_active_ = true;
  KQSdk::Instance().SetDelegate(shared_from_this());
  KQHelpshift::Instance().SetDelegate(shared_from_this());
  KQSmartHelp& help = KQSmartHelp::Instance();
  help.OnShowSmartHelpView.Add(Bind<&KQSdkProxy::OnShowSmartHelpView>(this));
  help.OnCloseSmartHelpView.Add(Bind<&KQSdkProxy::OnCloseSmartHelpView>(this));
  help.OnReceiveSmartHelpMessage.Add(Bind<&KQSdkProxy::OnReceiveSmartHelpMessage>(this));
}

void KQSdkProxy::UnregisterCallbacks() {
  // The delegates set on the SDK and on Helpshift are not taken back here. This flag is what makes
  // their later answers and any finished operation go unheeded.
  callbacks_active_ = false;
  KQSmartHelp* help = World::Find<KQSmartHelp>();
  if (!help) return;
  // The handler to remove is named by building the same Bind again, so this relies on two Binds of
  // one method and object being equal.
  help->OnShowSmartHelpView.Remove(Bind<&KQSdkProxy::OnShowSmartHelpView>(this));
  help->OnCloseSmartHelpView.Remove(Bind<&KQSdkProxy::OnCloseSmartHelpView>(this));
  help->OnReceiveSmartHelpMessage.Remove(Bind<&KQSdkProxy::OnReceiveSmartHelpMessage>(this));
}

void KQSdkProxy::Notify(std::string name, List<Value> args) const {
  if (callbacks_active_) Support::Notify(std::move(name), std::move(args));
}

void KQSdkProxy::TraceEvent(const SdkText& name, const SdkText& data) const {
  // Until the install has succeeded, events go straight to the analytics object and bypass the
  // SDK.
  if (InstallOk()) return KQSdk::Instance().TraceData(name, data, KQSdk::ALL_NOINCLUDE_ADJUST);
  KQThinkingGame::Instance().TraceEvent(name, data);
}

SdkText KQSdkProxy::DistinctId() const { return KQThinkingGame::Instance().GetDistinctId(); }

void KQSdkProxy::OnAnswer(const SdkAnswer& answer) {
  if (!callbacks_active_) return;
  if (answer.Is("qvDidReceiveUnreadMessagesCount")) return OnHelpshiftUnread(answer.Get<int32_t>(0));
  // Unread counts are taken at any time, but install answers only while an install is running. A
  // late or repeated one is dropped, and the two handlers below can count on `install_` not being
  // null.
  if (!IsPending(install_)) return;
  if (answer.Is("OnSdkInstallSuccess")) OnSdkInstallSuccess(answer.Get<SdkText>(0));
  if (answer.Is("OnSdkInstallError")) OnSdkInstallError(answer.Get<SdkError>(0));
}

std::shared_ptr<OperationBase> KQSdkProxy::InstallAsync() {
  if (install_ && !install_->IsFailure()) return install_;
  // The operation must be running before Install is called, since OnAnswer drops an answer that
  // finds none pending. After a failure the same object runs again, so whoever kept it sees the
  // new attempt.
  const auto install = Rerun(install_);
  LumoLog::Debug("ovk/sdk/> install");
  KQSdk::Instance().Install();
  return install;
}

void KQSdkProxy::OnSdkInstallSuccess(const SdkText& config) {
  LumoLog::Debug("ovk/sdk/> install OK.");
  TraceEvent("loadingStep", R"({"step":3})");
  KQSdk::Instance().startGameServer();
  // The operation ends before the events are raised, so a handler that calls InstallAsync gets the
  // finished install.
  install_->SetSuccess({});
  Raise("KQSdk_OnSdkInstallSuccess", config);
  Raise(M3Events::M3_KQInitOk);
}

void KQSdkProxy::OnSdkInstallError(const SdkError& error) {
  LumoLog::Debug("ovk/sdk/> install FAILED. err=" + Deref(error, "the error").ToJsonString());
  // Failing first lets a handler of the events below call InstallAsync and start a new attempt;
  // while the operation is still pending it would only be handed back.
  install_->SetFailure(error);
  Raise("KQSdk_OnSdkInstallError", error);
  Raise(M3Events::M3_KQInitErr, error);
}

std::shared_ptr<TovikLoginOperation> KQSdkProxy::KQLoginAsync() {
  if (kq_login_ && !kq_login_->IsFailure()) return kq_login_;
  const auto login = StartHeld(kq_login_, Bind<&KQSdkProxy::OnKQLoginCompleted>(this));
  LumoLog::Debug("ovk/sdk/> KQ login");
  return login;
}

void KQSdkProxy::OnKQLoginCompleted(Operation& operation) {
  // This copy keeps the login alive while the event's handlers run, and lets the check after them
  // tell whether it is still the held one.
  const auto login = kq_login_;
  // A login that was erased or replaced in the meantime ends without any event.
  if (!callbacks_active_ || &operation != login.get()) return;
  if (!login->IsSuccess()) {
    LumoLog::Debug("ovk/sdk/> KQ login FAILED. error=" + ErrorJson(*login));
    return Raise(M3Events::M3_KQLoginErr, login->Error());
  }
  LumoLog::Debug("ovk/sdk/> KQ login OK.");
  LumoLog::DebugFormat("LaunchLog kq sdk登录成功 ET={0:0.###}s", Time::RealtimeSinceStartup());
  const auto session = login->Session();
  Raise(M3Events::M3_KQLoginOk, session);
  // The event's handlers may have reset or destroyed the hub.
  const auto hub = Support::Inst();
  // Each condition covers something a handler may have done: unregistered the callbacks, dropped
  // or replaced the login, or torn down or rebuilt the hub. In all these cases the configuration
  // would be requested for an account or a proxy that is no longer current.
  if (!callbacks_active_ || login != kq_login_ || !hub || !hub->IsInitialized() || hub->SdkProxy().get() != this)
    return;
  hub->Rtconf()->PlatformConfigRequestAsync(1, Deref(session, "the session").Qvid, DistinctId());
}

std::shared_ptr<TovikLogoutOperation> KQSdkProxy::KQLogoutAsync() {
  // Only a running logout is shared. A finished one, even a successful one, does not stand in for
  // the next, unlike with the logins.
  if (IsPending(kq_logout_)) return kq_logout_;
  const auto logout = StartHeld(kq_logout_, Bind<&KQSdkProxy::OnKQLogoutCompleted>(this));
  LumoLog::Debug("ovk/sdk/> KQ logout");
  return logout;
}

void KQSdkProxy::OnKQLogoutCompleted(Operation& operation) {
  if (!callbacks_active_) return;
  // The login is dropped even when the logout failed, so the next KQLoginAsync starts a new one;
  // only the event is kept for success.
  KQLoginErase();
  if (!operation.IsSuccess()) return;
  LumoLog::Debug("ovk/sdk/> KQ logout OK.");
  Raise(M3Events::M3_KQLogout);
}

std::shared_ptr<TovikBindOperation> KQSdkProxy::KQBindAsync(KQAccountType type) {
  // A running bind to another account type is not interrupted. The caller then gets that
  // operation, whose AccountType differs from the one asked for. A running bind of the same type
  // is let go and started afresh.
  if (IsPending(kq_bind_) && kq_bind_->AccountType() != type) return kq_bind_;
  KQBindErase();
  const auto bind = StartHeld(kq_bind_, Bind<&KQSdkProxy::OnKQBindCompleted>(this), type);
  LumoLog::Debug("ovk/sdk/> KQ bind");
  return bind;
}

void KQSdkProxy::OnKQBindCompleted(Operation& operation) {
  if (!callbacks_active_ || &operation != kq_bind_.get()) return;
  if (operation.IsSuccess()) {
    LumoLog::Debug("ovk/sdk/> KQ bind OK.");
    return Raise(M3Events::M3_KQBindOrLoginOk, kq_bind_->Session());
  }
  LumoLog::Debug("ovk/sdk/> KQ bind FAILED. error=" + ErrorJson(*kq_bind_));
  Raise(M3Events::M3_KQBindOrLoginErr, kq_bind_->Error());
}

std::shared_ptr<GameLoginOperation> KQSdkProxy::M3LoginAsync(std::shared_ptr<KQSession> session) {
  // The session counts only when a new login starts. After a success the old login is returned
  // even for another account's session, until it is erased.
  if (m3_login_ && !m3_login_->IsFailure()) return m3_login_;
  const auto login = StartHeld(m3_login_, Bind<&KQSdkProxy::OnM3LoginCompleted>(this), std::move(session));
  LumoLog::Debug("ovk/sdk/> Game login");
  return login;
}

void KQSdkProxy::OnM3LoginCompleted(Operation& operation) {
  // Past this line `m3_login_` is the operation that has just ended, so it is not null.
  if (!callbacks_active_ || &operation != m3_login_.get()) return;
  if (operation.IsSuccess()) {
    LumoLog::Debug("ovk/sdk/> Game login OK.");
    LumoLog::DebugFormat("LaunchLog gameserver登录成功 ET={0:0.###}s", Time::RealtimeSinceStartup());
    return Raise(M3Events::M3_GameLoginOk, m3_login_->LoginData());
  }
  LumoLog::Debug("ovk/sdk/> Game login FAILED. error=" + ErrorJson(*m3_login_));
  Raise(M3Events::M3_GameLoginErr, m3_login_->Error());
}

}  // namespace Supports
