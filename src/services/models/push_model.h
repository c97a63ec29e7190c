// The delegate of the SDK's push module: each callback becomes a named event, while it is registered.
#pragma once

#include "core/kit/operations/operation_base.h"
#include "services/sdk/sdk_answers.h"
#include "services/sdk/sdk_values.h"

namespace Supports {

class PushModel final : public brisvanegame::ISdkDelegate, public std::enable_shared_from_this<PushModel> {
 public:
  void RegisterCallbacks();
  void UnregisterCallbacks() { callbacks_active_ = false; }

  // Succeeds with the status. It is always the same object, and has no time-out.
  std::shared_ptr<OperationBase> GetAppNotificationAuthorizationStatusAsync();
  brisvanegame::KQNotificationAuthorizationStatus LastNotificationAuthorizationStatus() const { return last_status_; }

  // As on KQPush.
  void GetAppNotificationAuthorizationStatus() const;
  bool IsNotificationStatus() const;
  void ShowNotificationSettings() const;
  void RequestInAppNotificationAuthorization() const;
  void ClearApplicationIconBadgeNumber() const;

  void OnAnswer(const brisvanegame::SdkAnswer& answer) override;

 private:
  bool callbacks_active_ = false;
  brisvanegame::KQNotificationAuthorizationStatus last_status_{};
  std::shared_ptr<OperationBase> status_operation_;
};

}  // namespace Supports
