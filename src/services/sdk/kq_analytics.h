// The platform SDK's analytics and attribution. An empty name, JSON text or token is an error line, and is not sent.
#pragma once

#include "services/sdk/sdk_facade.h"

namespace brisvanegame {

class KQThinkingGame final : public Facade<KQThinkingGame, Engine::SdkModule::Analytics> {
 public:
  // Reports the graphics facts in the next frame.
  KQThinkingGame();

  void TraceEvent(const SdkText& event_name, const SdkText& params_json);
  void UserSet(KQUserTraceType type, const SdkText& params_json);
  SdkText GetDistinctId() const;
};

class KQAdjust final : public Facade<KQAdjust, Engine::SdkModule::Attribution> {
 public:
  void trackEvent(const SdkText& event_token);
};

}  // namespace brisvanegame
