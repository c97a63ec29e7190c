// Brings the platform services up: the SDK step, then the chat step. A failed run is tried again as a whole after five
// real seconds. The proxies hold what has succeeded, so only what failed is done again.
#pragma once

#include "services/startup/initialize_rtm_operation.h"
#include "services/startup/initialize_sdk_operation.h"

namespace Supports {

// One run. It fails with the error of the step that failed.
class InitializeSupportOperation final : public StepOperation {
 public:
  void Start() override;

 private:
  bool Advance(Support& hub) override;

  std::shared_ptr<InitializeSdkOperation> sdk_;
  std::shared_ptr<InitializeRtmOperation> rtm_;
};

class InitFlow : public std::enable_shared_from_this<InitFlow> {
 public:
  // Each gives the current operation, performs it again if it has failed, or starts one. The chat step is also
  // performed again when it has no client that is connecting or connected.
  std::shared_ptr<InitializeSupportOperation> InitializeAsync();
  std::shared_ptr<InitializeSdkOperation> InitializeSdkAsync();
  std::shared_ptr<InitializeRtmOperation> InitializeRtmAsync();

  // Forgets the run and its steps, and starts a new one in five seconds, unless that is due already.
  void TriggerBegin();
  void TriggerErase();
  // Both cancel the trigger, and abort what they forget, without an event: a step that went on would hand the proxies
  // the former player's session, and the next run would take that over.
  void Reset();
  void CancelRuntimeOperationsButKeepSdkLogin();

  std::shared_ptr<brisvanegame::KQSession> SdkSession() const { return sdk_ ? sdk_->TovikSession() : nullptr; }
  std::shared_ptr<M3LoginData> LoginData() const { return sdk_ ? sdk_->LoginData() : nullptr; }
  std::shared_ptr<M3TokenData> TokenData() const { return rtm_ ? rtm_->TokenData() : nullptr; }

 private:
  void OnRunCompleted(LumoKit::Operation& run);
  void OnTriggerCompleted(LumoKit::Operation& trigger);

  std::shared_ptr<InitializeSupportOperation> run_;
  std::shared_ptr<InitializeSdkOperation> sdk_;
  std::shared_ptr<InitializeRtmOperation> rtm_;
  std::shared_ptr<OperationBase> trigger_;
};

}  // namespace Supports
