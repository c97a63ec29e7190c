// The base of the controls. It knows whether the pointer is inside or down and whether it is selected, works out its
// state from that, and shows the state on its target graphic: by default the graphic of its own object.
#pragma once

#include "platform/ui/controls/transitions.h"
#include "platform/ui/events/event_handlers.h"
#include "platform/ui/graphics/image.h"

namespace Engine {

class Selectable : public UiComponent,
                   public PointerEnterHandler,
                   public PointerExitHandler,
                   public PointerDownHandler,
                   public PointerUpHandler,
                   public SelectionHandler {
 public:
  bool Interactable() const { return interactable_; }
  void SetInteractable(bool interactable);
  // Its own flag and every canvas group above allow it.
  virtual bool IsInteractable() const { return interactable_ && groups_allow_; }

  Engine::Transition Transition() const { return transition_; }
  void SetTransition(Engine::Transition transition) { SetLook(transition_, transition); }
  ColorBlock Colors() const { return colors_; }
  void SetColors(ColorBlock colors) { SetLook(colors_, colors); }
  SpriteSet Sprites() const { return sprites_; }
  void SetSprites(SpriteSet sprites) { SetLook(sprites_, sprites); }
  Engine::StateNames StateNames() const { return state_names_; }
  void SetStateNames(Engine::StateNames names) { SetLook(state_names_, names); }
  Ref<Graphic> TargetGraphic() const { return target_graphic_; }
  void SetTargetGraphic(Ref<Graphic> graphic) { SetLook(target_graphic_, graphic); }
  // Empty unless the target graphic is an image.
  Ref<Image> TargetImage() const { return target_graphic_.As<Image>(); }

  SelectionState CurrentState() const;
  void Select();

  void OnPointerEnter(const PointerEvent& event) override;
  void OnPointerExit(const PointerEvent& event) override;
  void OnPointerDown(const PointerEvent& event) override;
  void OnPointerUp(const PointerEvent& event) override;
  void OnSelect() override;
  void OnDeselect() override;

 protected:
  bool IsUsable() const { return IsActive() && IsInteractable(); }
  bool Accepts(const PointerEvent& event) const { return Deref(event, "the pointer event").IsPrimary() && IsUsable(); }

  virtual void DoStateTransition(SelectionState state, bool instant);
  // Forgets pointer and selection, and takes the state's look off the target.
  virtual void InstantClearState();
  // The animation transition; by default on the StatePlayer of this object.
  virtual void PlayState(std::string_view name);
  // Shows the pressed state for the fade duration, as the answer to a submit.
  void FlashPressed();

  void OnCreate() override;
  void OnEnable() override;
  void OnDisable() override;
  void OnCanvasGroupChanged() override;
  void OnTransformParentChanged() override { OnCanvasGroupChanged(); }

 private:
  template <class T>
  void SetLook(T& field, const T& value) {
    if (Change(field, value)) Refresh();
  }
  void Refresh();
  void Show(Color tint, std::shared_ptr<Sprite> sprite, std::string_view state_name, bool instant);
  Task<> EndFlash(float seconds);

  Engine::Transition transition_ = Engine::Transition::ColorTint;
  ColorBlock colors_;
  SpriteSet sprites_;
  Engine::StateNames state_names_;
  Ref<Graphic> target_graphic_;
  bool interactable_ = true;
  bool groups_allow_ = true;
  bool pointer_inside_ = false;
  bool pointer_down_ = false;
  bool selected_ = false;
};

}  // namespace Engine
