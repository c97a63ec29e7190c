// A control that raises OnClick when it is clicked with the primary button, or submitted while selected.
#pragma once

#include "platform/base/event.h"
#include "platform/ui/controls/selectable.h"

namespace Engine {

class Button : public Selectable, public PointerClickHandler, public SubmitHandler {
 public:
  void OnPointerClick(const PointerEvent& event) override;
  void OnSubmit() override;

  Event<> OnClick;
};

}  // namespace Engine
