/*
 * Checks a trigger's condition at each update, and leaves one that is already done alone, so that
 * an abort never turns into a success.
 */
#include "core/kit/operations/triggers.h"

#include "core/kit/registry/service_interfaces.h"
#include "platform/scene/time.h"

namespace Supports {

void TimeTrigger::Update() {
  if (IsDone()) return;
  elapsed_ += Engine::Time::UnscaledDeltaTime();
  if (seconds_ <= elapsed_) SetSuccess({});
}

void NetworkConnectedTrigger::Update() {
  if (!IsDone() && LumoKit::Services::Require<LumoKit::INetworkStateService>().Connected()) SetSuccess({});
}

}  // namespace Supports
