#include "services/models/kq_callbacks.h"

#include <algorithm>

#include "core/kit/logging/lumo_log.h"
#include "platform/base/ordered_map.h"
#include "services/sdk/kq_account.h"
#include "services/sdk/kq_script_modules.h"
#include "services/sdk/kq_sdk_utils.h"
#include "services/support.h"

namespace Supports {

using namespace Engine;
using namespace brisvanegame;

namespace {

// These events are raised without a payload.
constexpr std::string_view kWithoutArguments[] = {"OnAuthorizeVipMallUserCallback", "OnFacebookAskPermissionSuccess",
                                                  "OnFacebookAskPermissionFail", "OnGetGameInvitableFriendsSuccess"};

void LogPermissions(const std::shared_ptr<OrderedMap<std::string, Value>>& result) {
  if (!result) return;
  for (const auto& [permission, state] : *result) {
    LumoKit::LumoLog::DebugFormat("ovk/push/> OnRequestPermissionResult: {0} {1}", permission, state);
  }
}

}  // namespace

void KQCallbacks::RegisterCallbacks() {
  callbacks_active_ = true;
  KQSdkUtils::Instance().SetUtilDelegate(shared_from_this());
  KQAccount::Instance().SetDelegate(shared_from_this());
  KQFacebook::Instance().SetDelegate(shared_from_this());
  KQSurvey::Instance().SetDelegate(shared_from_this());
  KQAppRate::Instance().SetDelegate(shared_from_this());
}

void KQCallbacks::Notify(std::string name, List<Value> args) const {
  if (callbacks_active_) Support::Notify(std::move(name), std::move(args));
}

void KQCallbacks::OnAnswer(const SdkAnswer& answer) {
  if (answer.Is("OnRequestPermissionResult"))
    LogPermissions(answer.Get<std::shared_ptr<OrderedMap<std::string, Value>>>(0));
  const bool bare = std::ranges::count(kWithoutArguments, answer.callback.name) != 0;
  Notify(answer.callback.EventName(), bare ? nullptr : MakeList(answer.arguments));
}

}  // namespace Supports
