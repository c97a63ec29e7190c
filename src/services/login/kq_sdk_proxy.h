// The host's one entry to the platform SDK for whatever has an outcome to wait for. It holds the operation of each
// kind of request, so the flow and the scripts may ask freely without starting duplicates. Outcomes are also raised as
// named events, between RegisterCallbacks and UnregisterCallbacks.
//
// To erase an operation is to drop its callbacks and forget it: it is not stopped.
#pragma once

#include "platform/base/event.h"
#include "platform/base/log.h"
#include "services/held_operation.h"
#include "services/login/game_login_operation.h"
#include "services/login/sdk_operations.h"
#include "services/sdk/sdk_answers.h"
#include "services/sdk/sdk_values.h"

namespace Supports {

class UMPDisplayFormOperation;

class KQSdkProxy final : public brisvanegame::ISdkDelegate, public std::enable_shared_from_this<KQSdkProxy> {
 public:
  using SdkText = brisvanegame::SdkText;

  void RegisterCallbacks();
  void UnregisterCallbacks();
  void Notify(std::string name, Engine::List<Engine::Value> args) const;
  // Through the SDK's data channel once it is installed, and until then through the analytics module.
  void TraceEvent(const SdkText& name, const SdkText& data) const;
  SdkText DistinctId() const;

  // These three are done once: only after a failure does asking again try again.
  std::shared_ptr<OperationBase> InstallAsync();
  std::shared_ptr<TovikLoginOperation> KQLoginAsync();
  std::shared_ptr<GameLoginOperation> M3LoginAsync(std::shared_ptr<brisvanegame::KQSession> session);

  // These are done again whenever they are not running.
  std::shared_ptr<OperationBase> UMPCheckAsync();
  // The callback of a call that finds the form running is never called.
  std::shared_ptr<OperationBase> UMPDisplayFormAsync(Engine::Action<bool /*ok*/> callback);
  std::shared_ptr<TovikLogoutOperation> KQLogoutAsync();
  std::shared_ptr<OperationBase> SmartHelpUnreadAsync();
  std::shared_ptr<OperationBase> HelpshiftUnreadAsync();

  // Gives a running bind of another type, and otherwise starts a new one.
  std::shared_ptr<TovikBindOperation> KQBindAsync(brisvanegame::KQAccountType type);

  void InstallErase() { Erase(install_); }
  void KQLoginErase() { Erase(kq_login_); }
  void KQBindErase() { Erase(kq_bind_); }
  void M3LoginErase() { Erase(m3_login_); }
  void SmartHelpUnreadErase();
  void HelpshiftUnreadErase() { Erase(helpshift_unread_); }

  void SmartHelpShowConversation() const;
  void SmartHelpShowFAQs() const;
  void SmartHelpSetCustomTags(const SdkText& tags_json) const;

  bool InstallOk() const { return HasSucceeded(install_); }
  bool InstallFailure() const { return HasFailed(install_); }
  bool KQLoginOk() const { return HasSucceeded(kq_login_); }
  bool KQLoginFailure() const { return HasFailed(kq_login_); }
  bool KQBindOk() const { return HasSucceeded(kq_bind_); }
  bool M3LoginOk() const { return HasSucceeded(m3_login_); }
  bool M3LoginFailure() const { return HasFailed(m3_login_); }
  bool HelpshiftUnreadOk() const { return HasSucceeded(helpshift_unread_); }
  int32_t HelpshiftUnreadCount() const;
  bool SmartHelpUnreadOk() const { return smart_help_unread_count_.has_value(); }
  int32_t SmartHelpUnreadCount() const { return smart_help_unread_count_.value_or(0); }
  std::shared_ptr<brisvanegame::KQSession> LoginSession() const { return kq_login_ ? kq_login_->Session() : nullptr; }
  std::shared_ptr<brisvanegame::KQSession> BindSession() const { return kq_bind_ ? kq_bind_->Session() : nullptr; }
  std::shared_ptr<Supports::M3LoginData> M3LoginData() const { return m3_login_ ? m3_login_->LoginData() : nullptr; }

  // With the check: when it has passed, or has failed with no network.
  Engine::Event<LumoKit::Operation&> UMPCheckCompleted;

 private:
  using SdkError = brisvanegame::SdkError;

  // Asks each time, since a handler of the event before may have switched the proxy off. A script's error is logged,
  // and does not keep the proxy from its next step.
  template <class... Args>
  void Raise(std::string name, Args&&... args) const {
    Engine::CatchAndLog(
        [&] { Notify(std::move(name), Engine::MakeList(Engine::ToValues(std::forward<Args>(args)...))); });
  }

  void OnAnswer(const brisvanegame::SdkAnswer& answer) override;
  void OnSdkInstallSuccess(const SdkText& config);
  void OnSdkInstallError(const SdkError& error);
  void OnKQLoginCompleted(LumoKit::Operation& operation);
  void OnKQLogoutCompleted(LumoKit::Operation& operation);
  void OnKQBindCompleted(LumoKit::Operation& operation);
  void OnM3LoginCompleted(LumoKit::Operation& operation);

  void OnUMPInstall(const brisvanegame::UMPInitializationInfo& info, SdkError error);
  void OnUMPDisplayForm(SdkError error);
  void PassUMPCheck();

  void OnHelpshiftUnread(int32_t count);
  void OnShowSmartHelpView(SdkError error) const;
  void OnCloseSmartHelpView(SdkError error) const;
  void OnReceiveSmartHelpMessage(int32_t count, SdkError error);

  bool callbacks_active_ = false;
  std::shared_ptr<OperationBase> install_;
  std::shared_ptr<OperationBase> ump_check_;
  std::shared_ptr<UMPDisplayFormOperation> ump_display_form_;
  std::shared_ptr<TovikLoginOperation> kq_login_;
  std::shared_ptr<TovikLogoutOperation> kq_logout_;
  std::shared_ptr<TovikBindOperation> kq_bind_;
  std::shared_ptr<GameLoginOperation> m3_login_;
  std::shared_ptr<OperationBase> smart_help_unread_;
  std::shared_ptr<OperationBase> helpshift_unread_;
  std::optional<int32_t> smart_help_unread_count_;
};

}  // namespace Supports
