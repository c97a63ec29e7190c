// A widget's listener list. Unlike a plain Event member, a script may replace it with another widget's, or with nil.
#pragma once

#include <memory>

#include "platform/base/event.h"
#include "platform/ui/events/pointer_event_data.h"

namespace LumoKit::UI {

template <class... Args>
using SharedEvent = std::shared_ptr<Engine::Event<Args...>>;

// Converts to an empty list of any signature.
inline constexpr struct {
  template <class... Args>
  operator SharedEvent<Args...>() const {
    return std::make_shared<Engine::Event<Args...>>();
  }
} kNoListeners;

// The record is null when no pointer caused the event.
using ButtonClickedEvent = SharedEvent<Engine::PointerEvent>;

}  // namespace LumoKit::UI
