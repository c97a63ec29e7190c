#include "services/sdk/kq_analytics.h"

#include "services/sdk/graphics_facts.h"
#include "services/sdk/kq_sdk_utils.h"
#include "services/sdk/sdk_json.h"

namespace brisvanegame {

KQThinkingGame::KQThinkingGame() {
  MainThreadEnqueue([] { Instance().UserSet(KQUserTraceType::USER_SETONCE, Engine::DumpJson(GraphicsProperties())); });
}

void KQThinkingGame::TraceEvent(const SdkText& event_name, const SdkText& params_json) {
  if (RequireText(event_name, "eventName")) Forward("TraceEvent", NativeArguments(event_name, params_json));
}

void KQThinkingGame::UserSet(KQUserTraceType type, const SdkText& params_json) {
  if (RequireText(params_json, "paramsJson")) Forward("UserSet", NativeArguments(type, params_json));
}

SdkText KQThinkingGame::GetDistinctId() const {
  return FromNative<SdkText>(Forward("GetDistinctId", NativeArguments()));
}

void KQAdjust::trackEvent(const SdkText& event_token) {
  if (!RequireText(event_token, "eventToken", "trackEvent ")) return;
  SdkLog(KQLogLevel::Debug, "trackEvent " + *event_token);
  Forward("trackEvent", NativeArguments(event_token));
}

}  // namespace brisvanegame
