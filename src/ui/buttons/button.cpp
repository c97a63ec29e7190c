#include "ui/buttons/button.h"

#include "platform/motion/clips/animator.h"

namespace LumoKit::UI {

using namespace Engine;

Ref<Animator> ButtonBase::Animator() const {
  return overrideAnimator ? overrideAnimator : GetComponent<Engine::Animator>();
}

void ButtonBase::OnPointerClick(const PointerEvent& event) {
  if (Accepts(event)) Press(event);
}

void ButtonBase::OnSubmit() {
  if (IsUsable()) Press(nullptr);
  // A listener may have disabled the button.
  if (IsUsable()) FlashPressed();
}

void ButtonBase::Press(const PointerEvent& event) { Deref(onClick, "onClick").Invoke(event); }

void ButtonBase::PlayState(std::string_view name) {
  if (!GetObject().ActiveInHierarchy()) return;
  if (const auto animator = Animator(); animator && animator->IsActiveAndEnabled()) animator->PlayControlState(name);
}

}  // namespace LumoKit::UI
