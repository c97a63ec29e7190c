#include "core/kit/events/m3_events.h"
#include "core/kit/logging/lumo_log.h"
#include "services/login/kq_sdk_proxy.h"
#include "services/sdk/kq_help.h"

namespace Supports {

using namespace brisvanegame;

namespace {

void LogView(std::string_view what, const SdkError& error) {
  const std::string outcome = IsFailure(error) ? "FAILED. error=" + error->ToJsonString() : "OK.";
  LumoKit::LumoLog::DebugFormat("ovk/sdk/> smarthelp {0} {1}", what, outcome);
}

}  // namespace

std::shared_ptr<OperationBase> KQSdkProxy::HelpshiftUnreadAsync() {
  if (IsPending(helpshift_unread_)) return helpshift_unread_;
  Rerun(helpshift_unread_);
  KQHelpshift::Instance().RequestUnreadMessagesCount(true);
  return helpshift_unread_;
}

int32_t KQSdkProxy::HelpshiftUnreadCount() const {
  return helpshift_unread_ ? Engine::FromValue<std::optional<int32_t>>(helpshift_unread_->Object()).value_or(0) : 0;
}

void KQSdkProxy::OnHelpshiftUnread(int32_t count) {
  if (helpshift_unread_) helpshift_unread_->SetSuccess(count);
  Raise("KQHelpshift_qvDidReceiveUnreadMessagesCount", count);
  Raise(M3Events::M3_KQHelpshiftUnreadOk, count);
}

std::shared_ptr<OperationBase> KQSdkProxy::SmartHelpUnreadAsync() {
  if (IsPending(smart_help_unread_)) return smart_help_unread_;
  Rerun(smart_help_unread_);
  KQSmartHelp::Instance().RequestUnreadMessage();
  return smart_help_unread_;
}

void KQSdkProxy::SmartHelpUnreadErase() {
  Erase(smart_help_unread_);
  smart_help_unread_count_.reset();
}

void KQSdkProxy::OnReceiveSmartHelpMessage(int32_t count, SdkError error) {
  if (!callbacks_active_) return;
  if (IsFailure(error)) {
    if (smart_help_unread_) smart_help_unread_->SetFailure(error);
    Raise("KQSmartHelp_OnReceiveSmartHelpMessage", count, error);
    return Raise(M3Events::M3_KQSmartHelpUnreadErr, error);
  }
  smart_help_unread_count_ = count;
  if (smart_help_unread_) smart_help_unread_->SetSuccess(count);
  Raise("KQSmartHelp_OnReceiveSmartHelpMessage", count, nullptr);
  Raise(M3Events::M3_KQSmartHelpUnreadOk, count);
}

void KQSdkProxy::SmartHelpShowConversation() const {
  KQSmartHelp::Instance().ShowHelpView(KQSmartHelpViewType::Conversation);
}

void KQSdkProxy::SmartHelpShowFAQs() const { KQSmartHelp::Instance().ShowHelpView(KQSmartHelpViewType::FAQ); }

void KQSdkProxy::SmartHelpSetCustomTags(const SdkText& tags_json) const {
  KQSmartHelp::Instance().SetCustomTags(tags_json);
}

void KQSdkProxy::OnShowSmartHelpView(SdkError error) const {
  if (!callbacks_active_) return;
  LogView("show", error);
  Raise("KQSmartHelp_OnShowSmartHelpView", error);
}

void KQSdkProxy::OnCloseSmartHelpView(SdkError error) const {
  if (!callbacks_active_) return;
  LogView("close", error);
  Raise("KQSmartHelp_OnCloseSmartHelpView", error);
}

}  // namespace Supports
