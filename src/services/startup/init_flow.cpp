/*
 * Runs the SDK step and then the chat step, and keeps the current run, both steps and the retry
 * trigger. A run asks the flow for its steps, so both work on the same step objects, and the
 * outcome of each step goes out as an event. The chat step is made with the SDK step's login data,
 * so it has to come second. A failed run arms the trigger, which starts a new run with new steps.
 */
#include "services/startup/init_flow.h"

#include "core/kit/events/event_dispatcher.h"
#include "core/kit/logging/lumo_log.h"
#include "core/kit/operations/triggers.h"
#include "services/held_operation.h"
#include "services/support.h"

namespace Supports {

using namespace Engine;
using LumoKit::LumoLog;
using LumoKit::Operation;

namespace {

constexpr float kRetrySeconds = 5;

Operation::Callback Announce(const char* success_event, const char* failure_event) {
  return [=](Operation& step) {
    step.IsSuccess() ? NotifyEvent(success_event)
                     : NotifyEvent(failure_event, static_cast<OperationBase&>(step).Error());
  };
}

// Performs the same object again, so those who hold it see the new attempt. One that is running or
// has succeeded is returned untouched.
template <class Op>
std::shared_ptr<Op> PerformedIfFailed(std::shared_ptr<Op> operation) {
  if (operation->IsFailure()) operation->Perform();
  return operation;
}

}  // namespace

// A run performed again asks the flow for its present steps. It also takes the place of a pending
// retry, which is therefore cancelled.
void InitializeSupportOperation::Start() {
  OperationBase::Start();
  sdk_ = nullptr;
  rtm_ = nullptr;
  if (const auto hub = Support::Inst()) hub->InitFlow()->TriggerErase();
}

bool InitializeSupportOperation::Advance(Support& hub) {
  InitFlow& flow = *hub.InitFlow();
  if (!Ended(sdk_, [&] { return flow.InitializeSdkAsync(); })) return false;
  if (sdk_->IsFailure()) {
    SetFailure(sdk_->Error());
  } else if (Ended(rtm_, [&] { return flow.InitializeRtmAsync(); })) {
    rtm_->IsFailure() ? SetFailure(rtm_->Error()) : SetSuccess({});
  }
  return false;
}

std::shared_ptr<InitializeSupportOperation> InitFlow::InitializeAsync() {
  if (run_) return PerformedIfFailed(run_);
  return StartHeld(run_, Bind<&InitFlow::OnRunCompleted>(this));
}

std::shared_ptr<InitializeSdkOperation> InitFlow::InitializeSdkAsync() {
  if (sdk_) return PerformedIfFailed(sdk_);
  return StartHeld(sdk_, Announce("InitializeSdkSuccess", "InitializeSdkFailure"));
}

std::shared_ptr<InitializeRtmOperation> InitFlow::InitializeRtmAsync() {
  if (!rtm_) {
    return StartHeld(rtm_, Announce("InitializeRtmSuccess", "InitializeRtmFailure"), LoginData());
  }
  const auto client = rtm_->Client();
  if (rtm_->IsFailure() || !client || client->Status() == ChatStatus::Closed) {
    // The SDK step may have logged in again since, and Start keeps the old session, so the new one
    // is set before Perform.
    rtm_->SetSession(LoginData());
    rtm_->Perform();
  }
  return rtm_;
}

void InitFlow::OnRunCompleted(Operation& run) {
  if (!run.IsSuccess()) {
    LumoLog::Debug("ovk/sdk/> init FAILED. error=" + ErrorJson(static_cast<OperationBase&>(run)));
    return TriggerBegin();
  }
  LumoLog::Debug("ovk/sdk/> init OK.");
  // A run that was forgotten lost its connection just as it succeeded: the trigger is then the only way back.
  if (&run == run_.get()) TriggerErase();
}

void InitFlow::TriggerBegin() {
  if (IsPending(trigger_)) return;
  TriggerErase();
  trigger_ = std::make_shared<TimeTrigger>(kRetrySeconds);
  trigger_->Completed().Add(Bind<&InitFlow::OnTriggerCompleted>(this));
  trigger_->Perform();
  sdk_ = nullptr;
  rtm_ = nullptr;
  run_ = nullptr;
  LumoLog::Debug("ovk/sdk/> trigger: add Supports.TimeTrigger");
}

void InitFlow::OnTriggerCompleted(Operation& trigger) {
  // An aborted one reports a frame late, when another may have been armed.
  if (&trigger == trigger_.get()) trigger_ = nullptr;
  if (!trigger.IsSuccess()) return LumoLog::Debug("ovk/sdk/> trigger: cancel");
  LumoLog::Debug("ovk/sdk/> trigger: call");
  // The trigger_ field is empty by now, so the new run's TriggerErase does not abort the trigger
  // that is just reporting.
  InitializeAsync();
}

void InitFlow::TriggerErase() {
  if (trigger_) std::exchange(trigger_, nullptr)->Abort();
}

void InitFlow::Reset() {
  CancelRuntimeOperationsButKeepSdkLogin();
  AbortAndErase(sdk_);
}

// A finished sdk_ stays, so the next run finds that step done and goes straight on to the chat
// step.
void InitFlow::CancelRuntimeOperationsButKeepSdkLogin() {
  TriggerErase();
  AbortAndErase(run_);
  AbortAndErase(rtm_);
}

}  // namespace Supports
