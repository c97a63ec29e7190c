// The core of the platform SDK. The order at start-up is SetDelegate, Install, startGameServer, and then the login.
#pragma once

#include "services/sdk/sdk_facade.h"

namespace brisvanegame {

class KQSdk final : public Facade<KQSdk, Engine::SdkModule::Core> {
 public:
  // The data channels of TraceData: all but attribution.
  static constexpr int32_t ALL_NOINCLUDE_ADJUST = -1;

  // Also starts the crash reporter, if the deployment's settings ask for one.
  KQSdk& SetDelegate(std::shared_ptr<IDelegate> delegate);
  // Answers OnSdkInstallSuccess or OnSdkInstallError. Without a delegate nothing is sent.
  void Install();
  // As it was at the last Install.
  bool Environment() const { return environment_; }

  void startGameServer();
  void LogUserInfoUpdate(const SdkText& server_id, const SdkText& user_id, const SdkText& user_name,
                         const SdkText& user_level, const SdkText& user_vip_level, bool is_paid_user);
  void TraceData(const SdkText& event_name, const SdkText& param_json, int32_t switch_data_channel);
  void setGameLanguage(KQLanguage language);

 private:
  void StartCrashReporter();

  bool environment_ = false;
  bool crash_reporter_started_ = false;
};

}  // namespace brisvanegame
