// Tells whether the game server can be reached. A probe asks the server's base address again and again, and any HTTP
// answer counts as online. The loss of the system's network shows at once, but only a probe brings the state back.
//
// It also raises the event "OnApplicationPause", with the flag as its argument.
#pragma once

#include "core/kit/quasi/listener_group.h"
#include "core/kit/registry/service_interfaces.h"
#include "platform/base/device.h"
#include "platform/scene/component.h"
#include "platform/scene/task.h"

namespace LumoKit {

class NetworkStateService final : public Engine::Component, public INetworkStateService {
 public:
  // The state codes: online, and not reachable.
  static constexpr int32_t OK = 0;
  static constexpr int32_t NR = 1;
  // Scaled seconds until the next probe.
  static constexpr int32_t OK_RECHECK_DELAY = 10;
  static constexpr int32_t NR_RECHECK_DELAY = 3;

  // Makes and registers the service unless there is one, and places it under `root` if that is given.
  static void Launch(Engine::Ref<Engine::SceneObject> root = nullptr);

  int32_t StateCode() const override { return _stateCode; }
  bool Connected() const override { return _stateCode == OK; }
  // A listener's error is logged, and keeps the later listeners from hearing of that change.
  int32_t AddStateChangeListener(Listener listener) override { return _listeners.AddListener(std::move(listener)); }
  void RemoveStateChangeListener(int32_t listener_id) override { _listeners.RemoveListener(listener_id); }
  void RemoveStateChangeListener(const Listener& listener) override { _listeners.RemoveListener(listener); }

 private:
  void OnCreate() override;
  void Update() override;
  void OnApplicationPause(bool paused) override;

  Engine::Task<> Watch();
  Engine::Task<bool> Probe();
  void ChangeState(int32_t code);

  std::vector<std::string> _urls;
  Quasi::ListenerGroup<int32_t> _listeners;
  int32_t _stateCode = -1;
  bool probing_ = false;
  Engine::NetworkReachability _reachability = Engine::NetworkReachability::NotReachable;
};

}  // namespace LumoKit
