#include "platform/ui/controls/button.h"

namespace Engine {

void Button::OnPointerClick(const PointerEvent& event) {
  if (Accepts(event)) OnClick.Invoke();
}

void Button::OnSubmit() {
  if (IsUsable()) OnClick.Invoke();
  // A listener may have disabled the button.
  if (IsUsable()) FlashPressed();
}

}  // namespace Engine
