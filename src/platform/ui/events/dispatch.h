// Delivering an event to the handlers of an object. A handler's error is logged, and the others still run.
#pragma once

#include "platform/base/log.h"
#include "platform/ui/events/event_handlers.h"
#include "platform/ui/hierarchy.h"

namespace Engine {

// The nearest object on or above `start` with an enabled handler of this kind.
template <class Handler>
Ref<SceneObject> NearestHandler(Ref<SceneObject> start) {
  for (Transform* above = start ? &start->GetTransform() : nullptr; above; above = ParentOf(*above)) {
    if (FindEnabled<Handler>(*above)) return above->GetObject();
  }
  return {};
}

// Does nothing when the object is gone.
template <class Handler, class... Parameters, class... Args>
void SendEvent(Ref<SceneObject> target, void (Handler::*notice)(Parameters...), const Args&... args) {
  if (!target) return;
  for (const Ref<Component>& component : target->GetComponents<Component>()) {
    auto* handler = component ? CastTo<Handler>(*component) : nullptr;
    if (handler && component->IsActiveAndEnabled()) CatchAndLog([&] { (handler->*notice)(args...); });
  }
}

}  // namespace Engine
