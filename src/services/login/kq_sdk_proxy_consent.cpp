#include "core/kit/logging/lumo_log.h"
#include "platform/base/checked.h"
#include "platform/scene/time.h"
#include "services/login/kq_sdk_proxy.h"
#include "services/models/ump_model.h"
#include "services/sdk/kq_ump.h"
#include "services/support.h"

namespace Supports {

using namespace Engine;
using namespace brisvanegame;
using LumoKit::LumoLog;

namespace {

std::shared_ptr<UMPModel> Model() { return Deref(Support::Inst(), "Support.Inst").UMP(); }

template <class Event, class Listener>
void SubscribeOnce(Event& event, const Listener& listener) {
  event.Remove(listener);
  event.Add(listener);
}

}  // namespace

std::shared_ptr<OperationBase> KQSdkProxy::UMPCheckAsync() {
  if (IsPending(ump_check_)) return ump_check_;
  const bool enabled = Model()->Enable();
  Rerun(ump_check_);
  if (enabled) {
    LumoLog::Debug("ovk/sdk/> UMP install");
    SubscribeOnce(KQUMP::Instance().Initialized, Bind<&KQSdkProxy::OnUMPInstall>(this));
    KQUMP::Instance().Install();
  } else {
    LumoLog::Debug("ovk/sdk/> UMP install ignored.");
    PassUMPCheck();
  }
  return ump_check_;
}

void KQSdkProxy::OnUMPInstall(const UMPInitializationInfo& info, SdkError error) {
  if (!callbacks_active_) return;
  if (IsFailure(error)) {
    LumoLog::Debug("ovk/sdk/> UMP install FAILED. error=" + error->ToJsonString());
    ump_check_->SetFailure(error);
    // With a network the module may still succeed, and the flow waits a little for that.
    if (Support::IsNetworkOk()) return;
    LumoLog::Debug("ovk/sdk/> UMP install FAILED. network not ok.");
    return UMPCheckCompleted.Invoke(*ump_check_);
  }
  LumoLog::Debug("ovk/sdk/> UMP install OK. info=" + info.ToJsonString());
  const auto model = Model();
  model->IsGdprRegion = info.isGdprRegion;
  model->IsInitialized = true;
  // A setting that cannot be saved must not leave the check running for ever.
  CatchAndLog([&] { model->SetHasBeenDisplayed(true); });
  if (!info.isGdprRegion || info.umpDisplayStatus != KQUMPDisplayStatus::NotDisplayed) {
    LumoLog::Debug("ovk/sdk/> UMP display ignored.");
    return PassUMPCheck();
  }
  SubscribeOnce(KQUMP::Instance().OnDisplayUMPFormDelegate, Bind<&KQSdkProxy::OnUMPDisplayForm>(this));
  LumoLog::Debug("ovk/sdk/> UMP display form");
  KQUMP::Instance().DisplayUMPForm();
}

void KQSdkProxy::OnUMPDisplayForm(SdkError error) {
  if (!callbacks_active_) return;
  if (IsFailure(error)) {
    LumoLog::Debug("ovk/sdk/> UMP display form FAILED. error=" + error->ToJsonString());
    return ump_check_->SetFailure(error);
  }
  LumoLog::DebugFormat("ovk/sdk/> UMP display form OK. ET={0:0.###}s", Time::RealtimeSinceStartup());
  PassUMPCheck();
}

void KQSdkProxy::PassUMPCheck() {
  ump_check_->SetSuccess({});
  // The start-up flow is waiting for the check, whatever its listeners do.
  CatchAndLog([&] { UMPCheckCompleted.Invoke(*ump_check_); });
}

std::shared_ptr<OperationBase> KQSdkProxy::UMPDisplayFormAsync(Action<bool> callback) {
  if (IsPending(ump_display_form_)) return ump_display_form_;
  const auto form = Rerun(ump_display_form_);
  if (callback) form->Completed().Add([callback](LumoKit::Operation& done) { callback(done.IsSuccess()); });
  return form;
}

}  // namespace Supports
