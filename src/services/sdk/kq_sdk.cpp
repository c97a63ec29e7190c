/*
 * Takes the native core through its start-up, and passes user, event and language facts on to it.
 * SetDelegate comes first, since Install sends nothing until a delegate is held. Install reads the
 * environment from the settings and keeps it for Environment(). Broadcasts and stored values go
 * through the utilities module instead of the core.
 */
#include "services/sdk/kq_sdk.h"

#include "platform/base/checked.h"
#include "platform/base/log.h"
#include "platform/base/text.h"
#include "platform/vendor/crash/crash_log.h"
#include "services/sdk/kq_sdk_utils.h"
#include "services/sdk/kq_settings.h"
#include "services/sdk/sdk_json.h"

namespace brisvanegame {

using namespace Engine;

namespace {

// In the order of KQLanguage.
constexpr const char* kLanguageCodes[] = {"ar", "nl", "en",    "fr", "de", "id", "it",    "ja", "ko", "no", "pl",
                                          "pt", "ru", "zh-CN", "es", "sv", "th", "zh-TW", "tr", "vi", "ms"};

void Broadcast(const Json& action) {
  KQSdkUtils::Instance().Forward("SendBroadcastAction", NativeArguments(DumpJson(action)));
}

}  // namespace

KQSdk& KQSdk::SetDelegate(std::shared_ptr<IDelegate> delegate) {
  SdkLog(KQLogLevel::Debug, "[KQSdk SetDelegate].");
  // A delegate that is turned down ends the call before the broadcast and the crash reporter.
  if (!RequireDelegate(std::move(delegate))) return *this;
  Broadcast({{"kqid_acion", "kqid_install"}});
  CatchAndLog([this] { StartCrashReporter(); });
  return *this;
}

void KQSdk::StartCrashReporter() {
  // The id is looked up only with sdk.china on. Without the flag or the id, the general reporter
  // below is considered.
  const auto regional_id = Deployment::Flag("sdk.china") ? Deployment::TryString("sdk.crashReporterId") : std::nullopt;
  if (regional_id) {
    CrashLog::Start(*regional_id);
  } else if (Deployment::Flag("sdk.crashReporter") && !std::exchange(crash_reporter_started_, true)) {
    // The exchange is reached only when the flag is on, so the mark is set just on a real start. A
    // second SetDelegate finds it true and goes to the log line.
    CrashLog::Start("lumo");
  } else {
    SdkLog(KQLogLevel::Debug, "The main crash reporter is not in use.");
  }
}

void KQSdk::Install() {
  if (!HasDelegate()) return SdkLog(KQLogLevel::Error, " Delegate not set, please call KQSdk.SetDelegate() first.");
  environment_ = KQSettings::Environment();
  SdkLog(KQLogLevel::Debug, Format("Environment: {0}", environment_));
  Forward("Install", NativeArguments(environment_));
}

void KQSdk::startGameServer() { Forward("startGameServer", NativeArguments()); }

void KQSdk::LogUserInfoUpdate(const SdkText& server_id, const SdkText& user_id, const SdkText& user_name,
                              const SdkText& user_level, const SdkText& user_vip_level, bool is_paid_user) {
  Forward("LogUserInfoUpdate",
          NativeArguments(server_id, user_id, user_name, user_level, user_vip_level, is_paid_user));
}

void KQSdk::TraceData(const SdkText& event_name, const SdkText& param_json, int32_t switch_data_channel) {
  if (Text::IsNullOrEmpty(event_name)) return SdkLog(KQLogLevel::Error, "TraceData eventName is null");
  Forward("TraceData", NativeArguments(event_name, param_json, switch_data_channel));
}

void KQSdk::setGameLanguage(KQLanguage language) {
  // The language's number is the index: 0 gives "ar" and 13 gives "zh-CN". The core gets the
  // enumeration, while the stored value and the broadcast get the code.
  const std::string code = At(kLanguageCodes, static_cast<int32_t>(language));
  Forward("setGameLanguage", NativeArguments(language));
  KQSdkUtils::Instance().Forward("StoreValue", NativeArguments("language", code));
  Broadcast({{"kqid_acion", "kqid_language_changed"}, {"language", code}});
}

}  // namespace brisvanegame
