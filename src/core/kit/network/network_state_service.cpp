/*
 * Watch runs as an endless coroutine from OnCreate on: it publishes a state, waits, probes and
 * starts over, so a probe's answer reaches the listeners at the top of the next turn. Update looks
 * at the device between probes and can report a loss during the wait. Both report through
 * ChangeState, which drops a code equal to the current one.
 */
#include "core/kit/network/network_state_service.h"

#include "core/kit/events/event_dispatcher.h"
#include "core/kit/logging/lumo_log.h"
#include "core/kit/registry/service_object.h"
#include "core/kit/settings/applet.h"
#include "platform/net/web_request.h"
#include "platform/scene/waits.h"

using namespace Engine;

namespace LumoKit {
namespace {

constexpr float kProbeTimeoutSeconds = 10;

}  // namespace

void NetworkStateService::Launch(Ref<SceneObject> root) {
  ServiceObject<NetworkStateService>::Launch<INetworkStateService>("NetworkStateService", root);
}

void NetworkStateService::OnCreate() {
  try {
    _urls = {Match3::Applet::TestUrl()};
  } catch (const MissingKeyError& error) {
    LumoLog::Warning("[NetworkState] no server to probe: " + error.Message());
  }
  StartCoroutine(Watch());
}

Task<> NetworkStateService::Watch() {
  // The first state rests on the device alone, so listeners need not wait 10 or 3 seconds for the
  // first probe.
  bool online = Device::Reachability() != NetworkReachability::NotReachable;
  while (true) {
    _reachability = Device::Reachability();
    ChangeState(online ? OK : NR);
    co_await Seconds(online ? OK_RECHECK_DELAY : NR_RECHECK_DELAY);
    probing_ = true;
    online = co_await Probe();
    probing_ = false;
  }
}

Task<bool> NetworkStateService::Probe() {
  for (const std::string& url : _urls) {
    const auto request = WebRequest::Get(url);
    request->timeout = kProbeTimeoutSeconds;
    co_await request->Send();
    if (request->Result() != WebResult::ConnectionError) co_return true;
  }
  co_return false;
}

void NetworkStateService::Update() {
  constexpr auto kNone = NetworkReachability::NotReachable;
  // Acts only when Watch last saw a network and the device now has none. During a probe, the
  // probe's answer decides.
  if (probing_ || !Connected() || _reachability == kNone || Device::Reachability() != kNone) return;
  _reachability = kNone;
  ChangeState(NR);
}

void NetworkStateService::ChangeState(int32_t code) {
  if (code == _stateCode) return;
  // Stored before the listeners run, so that one that asks for StateCode gets the new code.
  _stateCode = code;
  LumoLog::Debug(code == OK ? "[NetworkState] ON" : "[NetworkState] OFF");
  CatchAndLog([&] { _listeners.Invoke(code); });
}

void NetworkStateService::OnApplicationPause(bool paused) {
  Match3::Core::EventDispatcher::Notify("OnApplicationPause", 0, std::nullopt, MakeList<Value>({paused}));
}

}  // namespace LumoKit
