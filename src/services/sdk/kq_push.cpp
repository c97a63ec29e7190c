/*
 * Passes each push request to the native module under the method's own name, and keeps the
 * delegate it is given.
 */
#include "services/sdk/kq_push.h"

#include "services/sdk/sdk_json.h"

namespace brisvanegame {

KQPush& KQPush::SetDelegate(std::shared_ptr<IDelegate> delegate) {
  KeepDelegate(std::move(delegate));
  return *this;
}

void KQPush::GetAppNotificationAuthorizationStatus() {
  Forward("GetAppNotificationAuthorizationStatus", NativeArguments());
}

bool KQPush::IsNotificationStatus() const {
  // Forward's own result is the answer here, whereas the authorization requests get theirs later
  // as a callback.
  return FromNative<bool>(Forward("IsNotificationStatus", NativeArguments()));
}

void KQPush::ShowNotificationSettings() { Forward("ShowNotificationSettings", NativeArguments()); }

void KQPush::RequestInAppNotificationAuthorization() {
  Forward("RequestInAppNotificationAuthorization", NativeArguments());
}

void KQPush::ClearApplicationIconBadgeNumber() { Forward("ClearApplicationIconBadgeNumber", NativeArguments()); }

}  // namespace brisvanegame
