/*
 * Sends the requests of two help desks to the native SDK by operation name, with the arguments
 * packed as JSON. The second one also takes the native answers back in Deliver, which picks an
 * event by the callback's name and raises it with typed values.
 */
#include "services/sdk/kq_help.h"

#include "services/sdk/kq_sdk_utils.h"
#include "services/sdk/sdk_answers.h"
#include "services/sdk/sdk_json.h"

namespace brisvanegame {

KQHelpshift& KQHelpshift::SetDelegate(std::shared_ptr<IDelegate> delegate) {
  RequireDelegate(std::move(delegate));
  return *this;
}

void KQHelpshift::RequestUnreadMessagesCount(bool is_remote) {
  Forward("RequestUnreadMessagesCount", NativeArguments(is_remote));
}

void KQSmartHelp::ShowHelpView(KQSmartHelpViewType view_type) {
  SdkLog(KQLogLevel::Debug, "[KQSmartHelp ShowHelpView].");
  Forward("ShowHelpView", NativeArguments(view_type));
}

void KQSmartHelp::SetCustomTags(const SdkText& tags_json) {
  SdkLog(KQLogLevel::Debug, "[KQSmartHelp SetCustomTags].");
  Forward("SetCustomTags", NativeArguments(tags_json));
}

void KQSmartHelp::RequestUnreadMessage() {
  SdkLog(KQLogLevel::Debug, "[KQSmartHelp RequestUnreadMessage].");
  Forward("RequestUnreadMessage", NativeArguments());
}

void KQSmartHelp::Deliver(const SdkAnswer& answer) {
  if (answer.Is("OnShowSmartHelpView")) return OnShowSmartHelpView.Invoke(answer.Get<SdkError>(0));
  if (answer.Is("OnCloseSmartHelpView")) return OnCloseSmartHelpView.Invoke(answer.Get<SdkError>(0));
  // What is left here is the unread count, the third and last SmartHelp callback in
  // sdk_answers.cpp. A fourth one added there needs its own check above, or it would be raised as
  // a count. A count that is null or was not sent becomes 0.
  OnReceiveSmartHelpMessage.Invoke(answer.Get<std::optional<int32_t>>(0).value_or(0), answer.Get<SdkError>(1));
}

}  // namespace brisvanegame
