// Waits, for a bounded time, until the SDK login, the game login and the platform configuration each have an outcome.
// It does not care whether they are good, and succeeds at its time-out too: it fails only when its hub has gone.
//
// The time-out is the local setting "startup_remote_gate_timeout", in real seconds.
#pragma once

#include "core/kit/events/event_args.h"
#include "core/kit/operations/operation_base.h"

namespace Supports {

class Support;

class StartupRemoteGateOperation final : public OperationBase {
 public:
  static constexpr std::string_view LogPrefix = "LaunchLog ovk/startup-gate/>";
  static constexpr float DefaultTimeoutSeconds = 10;

  void Start() override;
  void Update() override;
  // Once for each run, after which the callbacks are dropped.
  void Finish() override;
  void Abort() override;

 private:
  // The first outcome stays.
  struct Item {
    std::string_view label;
    std::string state = "waiting";
    bool done = false;
  };

  void OnEvent(const std::string& name, const std::shared_ptr<EventArgs>& payload);
  void SetListening(bool listening);
  void Refresh();
  void TimeOut();

  bool Mark(Item& item, std::string state);
  void MarkLoginOk(std::string state);
  void MarkLoginFailed(std::string login_state, std::string game_state);
  void SkipPlatform(const std::string& reason);
  // Both give whether the gate is done afterwards.
  bool TryComplete(std::string_view reason);
  bool FailIfHubIsGone();

  std::shared_ptr<Support> support_;
  float start_time_ = 0;
  float timeout_seconds_ = DefaultTimeoutSeconds;
  Item kq_login_, m3_login_, platform_;
  bool kq_login_ok_ = false;
  bool listening_ = false;
  bool finished_ = false;
};

}  // namespace Supports
