// On the button that leaves a dialog as it was: the escape key presses it, unless something covers it.
#pragma once

#include "platform/input/input.h"
#include "platform/ui/controls/button.h"
#include "platform/ui/events/event_system.h"

namespace Match3Editor {

class EscapeKey final : public Engine::Component {
 private:
  void Update() override {
    using namespace Engine;
    if (!Input::GetKeyDown(KeyCode::Escape) || !EventSystem::Current().CanReach(GetObject())) return;
    GetComponent<Button>()->OnSubmit();
  }
};

}  // namespace Match3Editor
