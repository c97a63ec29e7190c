// The hub of the start-up and platform services. It owns their parts, starts the start-up flow, and while it exists
// hands every named event on to the scripts. Main thread only.
#pragma once

#include <exception>
#include <memory>
#include <string>
#include <string_view>

#include "core/kit/sdk_values/kq_session.h"
#include "platform/base/delegate.h"
#include "platform/base/list.h"
#include "platform/reflect/value.h"
#include "services/soft_restart_reason.h"

namespace LumoKit {
class Operation;
}

namespace Supports {

class InitFlow;
class KQCallbacks;
class KQSdkProxy;
class PushModel;
class RtconfModel;
class RtmProxy;
class UMPModel;
struct M3LoginData;
struct M3TokenData;

class Support : public std::enable_shared_from_this<Support> {
 public:
  // In the key-value store. An account switch empties it.
  static constexpr std::string_view M3LoginSessionStoreKey = "m3_login_session_key";

  // Null before the first Initialize and after Destroy.
  static std::shared_ptr<Support> Inst();
  // Makes the hub unless there is one, and starts the flow unless that is running or has succeeded. A hub that cannot
  // be made is an InvalidOperationError that names the stage.
  static void Initialize();
  static void Destroy();

  // Raises a named event. Host code calls NotifyEvent instead.
  static void Notify(std::string name, Engine::List<Engine::Value> list);
  // To the crash log and, as a warning, to the engine's log, in every build.
  static void ReportDiagnostic(std::string_view stage, std::string_view detail,
                               const std::exception_ptr& error = nullptr);
  // As the SDK sees it.
  static bool IsNetworkOk();

  // These two raise NullReferenceError when there is no hub.
  static void TraceEvent(std::string_view event_name, std::string_view event_data);
  // Called once the consent check has passed: at once, if it has. Only the last one waits.
  static void SetUMPCheckCallback(Engine::Action<> on_completed);

  // Forgets the flow and all that the SDK and the chat service have answered.
  void Reset();
  // An account switch starts a fresh flow. Any other reason keeps the login, and the next Initialize repeats only the
  // chat step.
  void ResetForSoftRestart(Match3::SoftRestartReason reason);

  bool IsInitialized() const { return initialized_; }
  const std::shared_ptr<KQSdkProxy>& SdkProxy() const { return sdk_proxy_; }
  const std::shared_ptr<Supports::RtmProxy>& RtmProxy() const { return rtm_proxy_; }
  const std::shared_ptr<Supports::InitFlow>& InitFlow() const { return init_flow_; }
  const std::shared_ptr<UMPModel>& UMP() const { return ump_; }
  void SetUMP(std::shared_ptr<UMPModel> model);
  const std::shared_ptr<PushModel>& Push() const { return push_; }
  const std::shared_ptr<RtconfModel>& Rtconf() const { return rtconf_; }

  // What the flow has got so far; each may be null.
  std::shared_ptr<brisvanegame::KQSession> SdkSession() const;
  std::shared_ptr<M3LoginData> LoginData() const;
  std::shared_ptr<M3TokenData> TokenData() const;

 private:
  Support() = default;

  void Construct();
  void Subscribe();
  void Dispose(bool shutdown);
  void OnConnectionLost();
  void OnUMPCheckCompleted(LumoKit::Operation& check);

  std::shared_ptr<UMPModel> ump_;
  std::shared_ptr<RtconfModel> rtconf_;
  std::shared_ptr<Supports::InitFlow> init_flow_;
  std::shared_ptr<PushModel> push_;
  std::shared_ptr<KQCallbacks> callbacks_;
  std::shared_ptr<KQSdkProxy> sdk_proxy_;
  std::shared_ptr<Supports::RtmProxy> rtm_proxy_;
  bool initialized_ = false;
  bool ump_check_ok_ = false;
  Engine::Action<> ump_check_completed_;
};

}  // namespace Supports
