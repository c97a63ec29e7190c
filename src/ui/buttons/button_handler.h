// Tells a single click from a double one. A screen wires StartClick to a source of clicks.
#pragma once

#include "platform/scene/component.h"
#include "platform/scene/task.h"
#include "ui/shared_event.h"

namespace LumoKit::UI {

class ButtonHandler : public Engine::Component {
 public:
  static constexpr float kDoubleClickTimeLimit = 0.2f;  // Scaled seconds.

  void StartClick();

  // Once the time for a second click is over. Neither is raised while the component is disabled.
  ButtonClickedEvent onClick = kNoListeners;
  ButtonClickedEvent onDoubleClick = kNoListeners;

 private:
  Engine::Task<> AwaitSecondClick();

  // A second click clears it, which is how the waiting task hears of that click.
  bool m_ClickedOnce = false;
  float m_Time = 0;
};

}  // namespace LumoKit::UI
