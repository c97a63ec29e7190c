/*
 * Turns the push SDK's callbacks into named events and keeps the last authorization status.
 * RegisterCallbacks makes this object the SDK's delegate; OnAnswer then settles a waiting status
 * request, logs a line and passes the arguments on under the callback's event name. The remaining
 * calls go straight to the KQPush singleton.
 */
#include "services/models/push_model.h"

#include "platform/base/log.h"
#include "platform/base/text.h"
#include "services/held_operation.h"
#include "services/sdk/kq_push.h"
#include "services/support.h"

namespace Supports {

using namespace Engine;
using namespace brisvanegame;

namespace {

std::string Describe(const SdkAnswer& answer) {
  // Its second argument is the push token, which is not for the log.
  if (answer.Is("OnSdkPushRegisterReadyMessage")) return ToText(answer.Get<std::optional<bool>>(0));
  if (answer.callback.name.ends_with("Status")) return ToText(answer.Get<KQNotificationAuthorizationStatus>(0));
  return Text::Join(" ", answer.arguments);
}

}  // namespace

void PushModel::RegisterCallbacks() {
  callbacks_active_ = true;
  // The object must already be held by a shared_ptr, or shared_from_this throws; so this cannot be
  // called from a constructor.
  KQPush::Instance().SetDelegate(shared_from_this());
}

std::shared_ptr<OperationBase> PushModel::GetAppNotificationAuthorizationStatusAsync() {
  // Callers that come while a question is open share its operation, and the SDK is not asked
  // again.
  if (IsPending(status_operation_)) return status_operation_;
  Rerun(status_operation_);
  GetAppNotificationAuthorizationStatus();
  return status_operation_;
}

void PushModel::GetAppNotificationAuthorizationStatus() const {
  KQPush::Instance().GetAppNotificationAuthorizationStatus();
}

bool PushModel::IsNotificationStatus() const { return KQPush::Instance().IsNotificationStatus(); }

void PushModel::ShowNotificationSettings() const { KQPush::Instance().ShowNotificationSettings(); }

void PushModel::RequestInAppNotificationAuthorization() const {
  KQPush::Instance().RequestInAppNotificationAuthorization();
}

void PushModel::ClearApplicationIconBadgeNumber() const { KQPush::Instance().ClearApplicationIconBadgeNumber(); }

void PushModel::OnAnswer(const SdkAnswer& answer) {
  if (!callbacks_active_) return;
  if (answer.Is("OnGetNotificationAuthorizationStatus")) {
    last_status_ = answer.Get<KQNotificationAuthorizationStatus>(0);
    // There is no operation yet if only the plain call was used. last_status_ is set first, so
    // that a callback of the operation can read it.
    if (status_operation_) status_operation_->SetSuccess(ToValue(last_status_));
  }
  Log::Info(Format("ovk/push/> {0}: {1}", answer.callback.name, Describe(answer)));
  Support::Notify(answer.callback.EventName(), MakeList(answer.arguments));
}

}  // namespace Supports
