// Hands a pointer event up the hierarchy.
#pragma once

#include "platform/scene/scene_object.h"
#include "platform/ui/events/event_handlers.h"

namespace LumoKit::UI {

// To every handler of the kind on every ancestor, enabled or not, the nearest first. It ends early only when a handler
// destroys the object that it has reached.
template <class Handler>
void DoForParents(Engine::Ref<Engine::Component> from, void (Handler::*notice)(const Engine::PointerEvent&),
                  const Engine::PointerEvent& event) {
  if (!from) return;
  for (Engine::Ref above = from->GetObject().Parent(); above; above = above ? above->Parent() : nullptr) {
    for (const Engine::Ref<Handler>& handler : above->GetComponents<Handler>()) {
      if (handler) ((*handler).*notice)(event);
    }
  }
}

}  // namespace LumoKit::UI
