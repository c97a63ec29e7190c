#include "services/support.h"

#include "core/kit/events/event_dispatcher.h"
#include "core/lua/lua_notifications.h"
#include "platform/base/checked.h"
#include "platform/base/format.h"
#include "platform/base/unfiltered_log.h"
#include "platform/scene/preference_store.h"
#include "platform/vendor/crash/crash_log.h"
#include "services/chat/rtm_proxy.h"
#include "services/login/kq_sdk_proxy.h"
#include "services/models/kq_callbacks.h"
#include "services/models/push_model.h"
#include "services/models/rtconf_model.h"
#include "services/models/ump_model.h"
#include "services/sdk/kq_sdk_utils.h"
#include "services/startup/init_flow.h"

namespace Supports {

using namespace Engine;
using brisvanegame::KQNetworkType;
using Match3::Core::EventDispatcher;

namespace {

struct Hub {
  std::shared_ptr<Support> support;
};

std::shared_ptr<Support> RequireHub() {
  const auto hub = Support::Inst();
  Deref(hub, "Support.Inst");
  return hub;
}

void AfterDispatcherNotify(const std::string& event_name, const std::shared_ptr<EventArgs>& event_data) {
  LumoKit::LuaNotifications::NotifyToLua(ToValues(event_name, event_data));
}

template <class Part, class Step>
void CleanUp(std::string_view name, const std::shared_ptr<Part>& part, Step step) {
  try {
    if (part) (*part.*step)();
  } catch (...) {
    Support::ReportDiagnostic("cleanup", name, std::current_exception());
  }
}

}  // namespace

std::shared_ptr<Support> Support::Inst() {
  const Hub* hub = World::Find<Hub>();
  return hub ? hub->support : nullptr;
}

void Support::Initialize() {
  if (!Inst()) std::shared_ptr<Support>(new Support())->Construct();
  const auto hub = RequireHub();
  if (!hub->initialized_) throw InvalidOperationError("Support initialization is still in progress.");
  hub->init_flow_->InitializeAsync();
}

void Support::Construct() {
  if (Inst()) throw InvalidOperationError("Support already exists. Use Support.Initialize().");
  std::string_view stage = "models";
  try {
    ump_ = std::make_shared<UMPModel>();
    rtconf_ = std::make_shared<RtconfModel>();
    init_flow_ = std::make_shared<Supports::InitFlow>();
    push_ = std::make_shared<PushModel>();
    callbacks_ = std::make_shared<KQCallbacks>();
    stage = "sdk-proxy";
    sdk_proxy_ = std::make_shared<KQSdkProxy>();
    stage = "rtm-proxy";
    rtm_proxy_ = Supports::RtmProxy::Create();
    World::Get<Hub>().support = shared_from_this();
    stage = "callbacks";
    Subscribe();
    initialized_ = true;
  } catch (...) {
    Dispose(false);
    if (Inst().get() == this) World::Get<Hub>().support = nullptr;
    throw InvalidOperationError(Format("Support initialization failed at {0}.", stage), std::current_exception());
  }
}

void Support::Subscribe() {
  sdk_proxy_->RegisterCallbacks();
  push_->RegisterCallbacks();
  callbacks_->RegisterCallbacks();
  rtm_proxy_->ConnectionLost.Add(Bind<&Support::OnConnectionLost>(this));
  sdk_proxy_->UMPCheckCompleted.Add(Bind<&Support::OnUMPCheckCompleted>(this));
  EventDispatcher::AfterNotify().Remove(&AfterDispatcherNotify);
  EventDispatcher::AfterNotify().Add(&AfterDispatcherNotify);
}

void Support::Destroy() {
  if (Inst()) std::exchange(World::Get<Hub>().support, nullptr)->Dispose(true);
}

void Support::Dispose(bool shutdown) {
  initialized_ = false;
  EventDispatcher::AfterNotify().Remove(&AfterDispatcherNotify);
  if (rtm_proxy_) rtm_proxy_->ConnectionLost.Remove(Bind<&Support::OnConnectionLost>(this));
  if (sdk_proxy_) sdk_proxy_->UMPCheckCompleted.Remove(Bind<&Support::OnUMPCheckCompleted>(this));
  if (callbacks_) callbacks_->UnregisterCallbacks();
  CleanUp("push-callbacks", push_, &PushModel::UnregisterCallbacks);
  CleanUp("sdk-callbacks", sdk_proxy_, &KQSdkProxy::UnregisterCallbacks);
  CleanUp("platform-request", rtconf_, &RtconfModel::PlatformConfigErase);
  CleanUp("init-flow", init_flow_, &Supports::InitFlow::Reset);
  CleanUp("rtm-reset", rtm_proxy_, &Supports::RtmProxy::Reset);
  if (shutdown) CleanUp("rtm-destroy", rtm_proxy_, &Supports::RtmProxy::Destroy);
  ump_check_completed_ = nullptr;
}

void Support::Notify(std::string name, List<Value> list) {
  EventDispatcher::Notify(std::move(name), EventArgs::For(std::move(list)));
}

void Support::ReportDiagnostic(std::string_view stage, std::string_view detail, const std::exception_ptr& error) {
  std::string line = Format("LaunchLog ovk/support/> {0}: {1}", stage, detail);
  if (error) line += "\n" + DescribeError(error);
  CrashLog::Add(line);
  LogUnfiltered(LogType::Warning, line);
}

bool Support::IsNetworkOk() {
  const KQNetworkType type = brisvanegame::KQSdkUtils::Instance().GetNetworkType();
  return type != KQNetworkType::KQNetworkTypeNone && type != KQNetworkType::KQNetworkTypeUnknown;
}

void Support::TraceEvent(std::string_view event_name, std::string_view event_data) {
  RequireHub()->sdk_proxy_->TraceEvent(std::string(event_name), std::string(event_data));
}

void Support::SetUMPCheckCallback(Action<> on_completed) {
  const auto hub = RequireHub();
  if (!hub->ump_check_ok_) {
    hub->ump_check_completed_ = std::move(on_completed);
  } else if (on_completed) {
    on_completed();
  }
}

void Support::OnUMPCheckCompleted(LumoKit::Operation& check) {
  if (!check.IsSuccess()) return;
  ump_check_ok_ = true;
  if (ump_check_completed_) ump_check_completed_();
}

void Support::OnConnectionLost() {
  Log::Info("ovk/sdk/> RTM connection lost.");
  init_flow_->TriggerBegin();
}

void Support::Reset() {
  init_flow_->Reset();
  sdk_proxy_->InstallErase();
  sdk_proxy_->KQLoginErase();
  sdk_proxy_->KQBindErase();
  sdk_proxy_->M3LoginErase();
  sdk_proxy_->SmartHelpUnreadErase();
  rtm_proxy_->Reset();
}

void Support::ResetForSoftRestart(Match3::SoftRestartReason reason) {
  ump_check_completed_ = nullptr;
  if (reason != Match3::SoftRestartReason::SwitchAccount) {
    init_flow_->CancelRuntimeOperationsButKeepSdkLogin();
    sdk_proxy_->M3LoginErase();
    rtm_proxy_->Reset();
    rtconf_->PlatformConfigErase();
    return;
  }
  SharedPreferences().SetString(M3LoginSessionStoreKey, "");
  // What a full disk refuses now is saved when the program ends.
  CatchAndLog([] { SharedPreferences().Save(); });
  init_flow_->Reset();
  sdk_proxy_->KQLoginErase();
  sdk_proxy_->KQBindErase();
  sdk_proxy_->M3LoginErase();
  rtm_proxy_->Reset();
  rtconf_->ResetPlatformConfigGateState();
  Initialize();
}

void Support::SetUMP(std::shared_ptr<UMPModel> model) {
  Deref(model, "the consent model");
  ump_ = std::move(model);
}

std::shared_ptr<brisvanegame::KQSession> Support::SdkSession() const { return init_flow_->SdkSession(); }

std::shared_ptr<M3LoginData> Support::LoginData() const { return init_flow_->LoginData(); }

std::shared_ptr<M3TokenData> Support::TokenData() const { return init_flow_->TokenData(); }

}  // namespace Supports
