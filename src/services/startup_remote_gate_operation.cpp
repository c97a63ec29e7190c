/*
 * Waits until the account login, the game login and the platform configuration have each been
 * settled, well or badly, and then succeeds. Outcomes come in by events and by a look at the hub's
 * state in each update. Both ways lead through Mark, which keeps the first outcome of an item, and
 * TryComplete, which ends the gate once all three are there. Failed logins and a timeout therefore
 * still end in success, while a hub that was replaced or is not initialized makes the gate fail.
 */
#include "services/startup_remote_gate_operation.h"

#include "core/kit/events/event_dispatcher.h"
#include "core/kit/events/m3_events.h"
#include "core/kit/logging/lumo_log.h"
#include "core/kit/settings/applet.h"
#include "platform/base/checked.h"
#include "platform/base/text.h"
#include "platform/scene/time.h"
#include "services/login/kq_sdk_proxy.h"
#include "services/models/rtconf_model.h"
#include "services/support.h"

namespace Supports {

using namespace Engine;
using namespace M3Events;
using LumoKit::LumoLog;
using Match3::Core::EventDispatcher;

namespace {

constexpr const char* kSdkStepFailed = "InitializeSdkFailure";
// OnEvent takes a name it does not test for as the platform event, so a name added here needs a
// branch of its own there.
constexpr const char* kEvents[] = {M3_KQInitErr,
                                   M3_KQLoginOk,
                                   M3_KQLoginErr,
                                   M3_GameLoginOk,
                                   M3_GameLoginErr,
                                   kSdkStepFailed,
                                   RtconfModel::OnPelkRtconf_PlatformConfig};

std::string InfoOf(const std::shared_ptr<EventArgs>& payload) {
  if (!payload) return "";
  return Text::IsNullOrEmpty(payload->Info) ? payload->Get(0).ToString() : *payload->Info;
}

// The type is checked before the cast, so a missing payload or a first value of another type is
// described as a null state.
std::string DescribePlatform(const std::shared_ptr<EventArgs>& payload) {
  const Value first = payload ? payload->Get(0) : Value();
  const bool is_state = first.GetType() == &TypeOf<RtconfModel::ConfigState>();
  return RtconfModel::DescribeState(is_state ? FromValue<const RtconfModel::ConfigState*>(first) : nullptr);
}

// A configured 0 or -5 becomes 0.1 seconds.
float ConfiguredTimeout() {
  const auto settings = Match3::Applet::LocalConfiguration();
  return std::max(0.1f,
                  settings->GetFloat("startup_remote_gate_timeout", StartupRemoteGateOperation::DefaultTimeoutSeconds));
}

}  // namespace

// Listening ends first, so a gate performed again starts from a clear state. The hub is checked
// before Refresh, which uses it unchecked. If everything is settled already, the gate completes
// right here.
void StartupRemoteGateOperation::Start() {
  SetListening(false);
  OperationBase::Start();
  support_ = Support::Inst();
  kq_login_ = {"KQLogin"};
  m3_login_ = {"M3Login"};
  platform_ = {"PlatformConfig"};
  kq_login_ok_ = finished_ = false;
  start_time_ = Time::RealtimeSinceStartup();
  timeout_seconds_ = ConfiguredTimeout();
  if (FailIfHubIsGone()) return;
  SetListening(true);
  Refresh();
  LumoLog::DebugFormat("{0} start timeout={1:0.##}s", LogPrefix, timeout_seconds_);
  TryComplete("cached");
}

void StartupRemoteGateOperation::Update() {
  if (IsDone() || FailIfHubIsGone()) return;
  Refresh();
  // Completion is tried before the clock is read, so outcomes found in this very frame win over
  // the timeout.
  if (!TryComplete("ready") && Time::RealtimeSinceStartup() - start_time_ >= timeout_seconds_) TimeOut();
}

// Only the first call after a Start has an effect. With support_ gone, FailIfHubIsGone would
// report a failure, which is why Update and TryComplete ask IsDone first.
void StartupRemoteGateOperation::Finish() {
  if (std::exchange(finished_, true)) return;
  SetListening(false);
  support_ = nullptr;
  const ScopeExit drop_callbacks([this] { Clear(); });
  OperationBase::Finish();
}

void StartupRemoteGateOperation::Abort() {
  OperationBase::Abort();
  SetListening(false);
}

// A call that changes nothing returns at once, so the several ways to the end may each switch
// listening off.
void StartupRemoteGateOperation::SetListening(bool listening) {
  if (std::exchange(listening_, listening) == listening) return;
  const EventHandler handler = Bind<&StartupRemoteGateOperation::OnEvent>(this);
  for (const char* name : kEvents) {
    listening ? EventDispatcher::Await(name, handler) : EventDispatcher::Unregister(name, handler);
  }
}

void StartupRemoteGateOperation::OnEvent(const std::string& name, const std::shared_ptr<EventArgs>& payload) {
  const std::string info = InfoOf(payload);
  if (name == M3_KQInitErr) {
    MarkLoginFailed("failure:init:" + info, "skipped:kq-init-failed:" + info);
    // With info "x" the platform becomes "skipped:kq-init-failed:x". If that settles the last
    // item, SkipPlatform completes the gate itself and the next line changes nothing.
    SkipPlatform("kq-init-failed:" + info);
    TryComplete("kq-init-failed");
  } else if (name == M3_KQLoginOk) {
    MarkLoginOk("success:event");
    TryComplete("kq-login");
  } else if (name == M3_KQLoginErr) {
    MarkLoginFailed("failure:event:" + info, "skipped:kq-login-failed:" + info);
    SkipPlatform("kq-login-failed:" + info);
    TryComplete("kq-login-failed");
  } else if (name == M3_GameLoginOk) {
    Mark(m3_login_, "success:event");
    TryComplete("m3-login");
  } else if (name == M3_GameLoginErr) {
    Mark(m3_login_, "failure:event:" + info);
    TryComplete("m3-login-failed");
  } else if (name == kSdkStepFailed) {
    MarkLoginFailed("failure:init-flow:" + info, "skipped:init-flow-failed:" + info);
    // The SDK step can also fail after the account login, in the game login. The platform
    // configuration is then still waited for.
    if (!kq_login_ok_) SkipPlatform("kq-login-not-ready:" + info);
    TryComplete("sdk-init-failed");
  } else {
    Mark(platform_, DescribePlatform(payload));
    TryComplete("platform");
  }
}

// For what happened before the gate listened, or has not been announced yet.
void StartupRemoteGateOperation::Refresh() {
  const auto proxy = support_->SdkProxy();
  const auto state = support_->Rtconf()->PlatformConfigState();
  if (proxy->InstallFailure()) {
    MarkLoginFailed("failure:install-cached", "skipped:install-cached");
    return SkipPlatform("install-failed");
  }
  if (proxy->KQLoginOk()) MarkLoginOk("success:cached");
  // The check of done keeps a failure from skipping the platform once the account login has been
  // settled as a success.
  if (proxy->KQLoginFailure() && !kq_login_.done) {
    MarkLoginFailed("failure:login-cached", "skipped:kq-login-failed");
    SkipPlatform("kq-login-failed");
  }
  if (proxy->M3LoginOk()) Mark(m3_login_, "success:cached");
  if (proxy->M3LoginFailure()) Mark(m3_login_, "failure:login-cached");
  // A state that is still the cached one does not count as an outcome, so the gate goes on
  // waiting.
  if (!state->IsCached()) Mark(platform_, RtconfModel::DescribeState(state.get()));
}

// Items settled earlier keep their state, and the configuration model is told only if the platform
// was still open. An exception from it is reported and does not stop the completion.
void StartupRemoteGateOperation::TimeOut() {
  Mark(kq_login_, "timeout");
  Mark(m3_login_, "timeout");
  try {
    if (Mark(platform_, "timeout")) support_->Rtconf()->MarkPlatformConfigTimeout("startup remote gate timeout");
  } catch (...) {
    Support::ReportDiagnostic("startup-gate-timeout-notify", "PlatformConfig", std::current_exception());
  }
  TryComplete("timeout");
}

// Tells whether this call settled the item. After "success:event" a later "timeout" is dropped and
// gives false.
bool StartupRemoteGateOperation::Mark(Item& item, std::string state) {
  if (IsDone() || item.done) return false;
  item.state = std::move(state);
  item.done = true;
  LumoLog::DebugFormat("{0} {1} {2}", LogPrefix, item.label, item.state);
  return true;
}

void StartupRemoteGateOperation::MarkLoginOk(std::string state) {
  if (Mark(kq_login_, std::move(state))) kq_login_ok_ = true;
}

void StartupRemoteGateOperation::MarkLoginFailed(std::string login_state, std::string game_state) {
  Mark(kq_login_, std::move(login_state));
  Mark(m3_login_, std::move(game_state));
}

// The item is marked before the model is told, so a platform event raised by that call could not
// replace the reason.
void StartupRemoteGateOperation::SkipPlatform(const std::string& reason) {
  if (!Mark(platform_, "skipped:" + reason)) return;
  try {
    support_->Rtconf()->MarkPlatformConfigSkipped(reason);
  } catch (...) {
    Support::ReportDiagnostic("startup-gate-skip-notify", reason, std::current_exception());
  }
  TryComplete("platform-skipped");
}

bool StartupRemoteGateOperation::TryComplete(std::string_view reason) {
  if (IsDone()) return true;
  if (!kq_login_.done || !m3_login_.done || !platform_.done) return false;
  // An event can arrive between two updates, when the hub may have been replaced since the last
  // check.
  if (FailIfHubIsGone()) return true;
  LumoLog::DebugFormat("{0} complete reason={1} elapsed={2:0.###}s kq={3} m3={4} platform={5}", LogPrefix, reason,
                       Time::RealtimeSinceStartup() - start_time_, kq_login_.state, m3_login_.state, platform_.state);
  SetSuccess({});
  SetListening(false);
  return true;
}

// True means that the gate has just been failed and the caller must stop. Another hub in place of
// the one held at Start counts as gone, even if the old one is still initialized.
bool StartupRemoteGateOperation::FailIfHubIsGone() {
  const bool current = support_ && support_ == Support::Inst();
  if (current && support_->IsInitialized()) return false;
  const std::string details =
      Format("supportNull={0} current={1} initialized={2} rtconfNull={3}", !support_, current,
             support_ ? ToText(support_->IsInitialized()) : "", !support_ || !support_->Rtconf());
  SetFailure(-1, "Startup support unavailable: " + details);
  SetListening(false);
  Support::ReportDiagnostic("startup-gate-unavailable", details);
  return true;
}

}  // namespace Supports
