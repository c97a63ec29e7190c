// The kit's clickable control: its click tells of the pointer, and its animation transition can play on any animator.
#pragma once

#include "platform/ui/controls/selectable.h"
#include "ui/shared_event.h"

namespace Engine {
class Animator;
}

namespace LumoKit::UI {

// What Button and ButtonLongOrClick share.
class ButtonBase : public Engine::Selectable, public Engine::PointerClickHandler, public Engine::SubmitHandler {
 public:
  // The override while it lives, else the one on this object.
  Engine::Ref<Engine::Animator> Animator() const;

  void OnPointerClick(const Engine::PointerEvent& event) override;
  // Clicks with no pointer record, and shows the pressed look for a moment.
  void OnSubmit() override;

  Engine::Ref<Engine::Animator> overrideAnimator;
  // A click raises a NullReferenceError when this is null.
  ButtonClickedEvent onClick = kNoListeners;

 protected:
  virtual void Press(const Engine::PointerEvent& event);
  void PlayState(std::string_view name) override;
};

// A tag that only the scripts interpret.
enum class ButtonType : int32_t { normal, listView, reward, level, wireUI, bubble };
LUMO_ENUM_NAMES(ButtonType, normal, listView, reward, level, wireUI, bubble)

class Button : public ButtonBase {
 public:
  ButtonType buttonType = ButtonType::normal;
};

}  // namespace LumoKit::UI
