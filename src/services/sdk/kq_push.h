// The platform SDK's push notifications.
#pragma once

#include "services/sdk/sdk_facade.h"

namespace brisvanegame {

class KQPush final : public Facade<KQPush, Engine::SdkModule::Push> {
 public:
  KQPush& SetDelegate(std::shared_ptr<IDelegate> delegate);

  // Answers OnGetNotificationAuthorizationStatus.
  void GetAppNotificationAuthorizationStatus();
  // Whether notifications are enabled.
  bool IsNotificationStatus() const;
  void ShowNotificationSettings();
  // Answers OnNotificationAuthorizationStatus.
  void RequestInAppNotificationAuthorization();
  void ClearApplicationIconBadgeNumber();
};

}  // namespace brisvanegame
