// A control without a click: one event tells of the press, the hold and the release. It has three looks, and takes the
// drags that start on it, so that a scroll view above stays still.
#pragma once

#include "platform/ui/controls/transitions.h"
#include "platform/ui/events/event_handlers.h"
#include "platform/ui/graphics/image.h"
#include "ui/shared_event.h"

namespace Engine {
class Animator;
}

namespace LumoKit::UI {

// Dragging is never raised.
enum class ButtonEventType : int32_t { Pressed, Holding, Dragging, Released };
LUMO_ENUM_NAMES(ButtonEventType, Pressed, Holding, Dragging, Released)

class ButtonEh : public Engine::UiComponent,
                 public Engine::PointerDownHandler,
                 public Engine::PointerUpHandler,
                 public Engine::PointerEnterHandler,
                 public Engine::PointerExitHandler,
                 public Engine::DragHandler,
                 public Engine::SubmitHandler {
 public:
  enum class Transition : int32_t { None, ColorTint, SpriteSwap, Animation };

  bool Interactable() const { return m_Interactable; }
  void SetInteractable(bool interactable);
  // Its own flag and the canvas groups above allow it; a disabled group counts too.
  bool IsInteractable() const { return m_GroupsPermit && m_Interactable; }

  // Empty unless the target graphic is an image.
  Engine::Ref<Engine::Image> Image() const { return targetGraphic.As<Engine::Image>(); }
  void SetImage(Engine::Ref<Engine::Image> image) { targetGraphic = image; }
  // The one that was set while it lives, else the one on this object.
  Engine::Ref<Engine::Animator> Animator();
  void SetAnimator(Engine::Ref<Engine::Animator> animator) { _animator = animator; }

  void OnPointerDown(const Engine::PointerEvent& event) override;
  void OnPointerUp(const Engine::PointerEvent& event) override;
  void OnPointerEnter(const Engine::PointerEvent& /*event*/) override { Reevaluate(); }
  void OnPointerExit(const Engine::PointerEvent& /*event*/) override { Reevaluate(); }
  void OnDrag(const Engine::PointerEvent& /*event*/) override {}
  // Shows the pressed look for a moment, and raises nothing.
  void OnSubmit() override;
  void OnPropertiesAnimated() override { ShowCurrentState(); }

  // The look. Whoever writes to these calls OnPropertiesAnimated, as their descriptions do.
  Transition transition = Transition::ColorTint;
  Engine::ColorBlock colors;
  Engine::SpriteSet spriteSet;
  Engine::StateNames stateNames;
  Engine::Ref<Engine::Graphic> targetGraphic;  // By default the graphic of this object.

  // Whether Holding is raised, in every frame once the delay in scaled seconds is over. It has no pointer record.
  bool _pointerHolding = false;
  float _pointerHoldingDelay = 0.2f;

  SharedEvent<Engine::PointerEvent, ButtonEventType> buttonEvent = kNoListeners;

 protected:
  void OnCreate() override;
  void OnEnable() override;
  void OnDisable() override;
  void OnCanvasGroupChanged() override;
  void OnTransformParentChanged() override { OnCanvasGroupChanged(); }

 private:
  void Update() override;
  bool IsUsable() const { return IsActive() && IsInteractable(); }
  bool GroupsPermit() const;
  void EmitEvent(const Engine::PointerEvent& event, ButtonEventType type);
  void Reevaluate();
  void ShowCurrentState(bool instant = false);
  void DoStateTransition(Engine::SelectionState state, bool instant);
  void Show(Engine::Color tint, std::shared_ptr<Engine::Sprite> sprite, std::string_view state_name, bool instant);
  void DoAnimation(std::string_view name);
  Engine::Task<> FinishSubmit(float seconds);

  bool m_Interactable = true;
  bool m_GroupsPermit = true;
  bool _pointerDown = false;
  float _pointerHoldingElapsed = 0;
  Engine::Ref<Engine::Animator> _animator;
};
LUMO_ENUM_NAMES(ButtonEh::Transition, None, ColorTint, SpriteSwap, Animation)

}  // namespace LumoKit::UI
