/*
 * Pointer, selection and canvas group events set flags, and a flag that changes calls Refresh
 * while the control is active. Refresh reduces the flags to one state, DoStateTransition looks up
 * that state's colour, sprite and name, and Show applies the one that the transition kind calls
 * for. Enabling shows the state at once, without a fade; disabling clears the pointer and
 * selection flags and the look.
 */
#include "platform/ui/controls/selectable.h"

#include "platform/scene/time.h"
#include "platform/scene/waits.h"
#include "platform/ui/canvas_group.h"
#include "platform/ui/events/event_system.h"
#include "platform/ui/hierarchy.h"

namespace Engine {

void Selectable::SetInteractable(bool interactable) {
  if (!Change(interactable_, interactable)) return;
  // The flag is already off here, so a refresh set off by losing the selection shows the disabled
  // look.
  if (!interactable && selected_) EventSystem::Current().SetSelectedObject({});
  Refresh();
}

SelectionState Selectable::CurrentState() const {
  // The order of the tests is the priority: a control that is both selected and under the pointer
  // shows Selected, and a disabled one shows Disabled even while held.
  if (!IsInteractable()) return SelectionState::Disabled;
  if (pointer_down_) return SelectionState::Pressed;
  if (selected_) return SelectionState::Selected;
  return pointer_inside_ ? SelectionState::Highlighted : SelectionState::Normal;
}

void Selectable::Select() { EventSystem::Current().SetSelectedObject(GetObject()); }

void Selectable::OnPointerEnter(const PointerEvent&) { SetLook(pointer_inside_, true); }

void Selectable::OnPointerExit(const PointerEvent&) { SetLook(pointer_inside_, false); }

void Selectable::OnPointerDown(const PointerEvent& event) {
  if (!Deref(event, "the pointer event").IsPrimary()) return;
  if (IsInteractable()) Select();
  // The press is recorded even when the control cannot be used, so it shows Pressed if it becomes
  // usable while still held.
  SetLook(pointer_down_, true);
}

void Selectable::OnPointerUp(const PointerEvent& event) {
  if (Deref(event, "the pointer event").IsPrimary()) SetLook(pointer_down_, false);
}

void Selectable::OnSelect() { SetLook(selected_, true); }

void Selectable::OnDeselect() { SetLook(selected_, false); }

void Selectable::Refresh() {
  if (IsActive()) DoStateTransition(CurrentState(), false);
}

void Selectable::DoStateTransition(SelectionState state, bool instant) {
  if (GetObject().ActiveInHierarchy()) Show(colors_.For(state), sprites_.For(state), state_names_.For(state), instant);
}

void Selectable::InstantClearState() {
  pointer_inside_ = pointer_down_ = selected_ = false;
  // Calls Show directly, since DoStateTransition does nothing once the object is inactive. White
  // and null stand for no tint and no override sprite.
  Show(Color::White(), nullptr, state_names_.Normal, true);
}

void Selectable::Show(Color tint, std::shared_ptr<Sprite> sprite, std::string_view state_name, bool instant) {
  if (transition_ == Transition::ColorTint && target_graphic_) {
    target_graphic_->CrossFadeColor(tint, instant ? 0 : colors_.FadeDuration, true, true);
  } else if (transition_ == Transition::SpriteSwap && TargetImage()) {
    TargetImage()->SetOverrideSprite(std::move(sprite));
  } else if (transition_ == Transition::Animation && !state_name.empty()) {
    PlayState(state_name);
  }
}

void Selectable::PlayState(std::string_view name) {
  if (auto* player = FindEnabled<StatePlayer>(Box())) player->PlayControlState(name);
}

void Selectable::FlashPressed() {
  DoStateTransition(SelectionState::Pressed, false);
  StartCoroutine(EndFlash(colors_.FadeDuration));
}

Task<> Selectable::EndFlash(float seconds) {
  // Unscaled time lets the flash end even while game time is stopped. A duration of zero skips the
  // wait.
  for (float elapsed = 0; elapsed < seconds;) {
    elapsed += Time::UnscaledDeltaTime();
    co_await NextFrame();
  }
  // Works the state out afresh instead of restoring the earlier one, as the flags may have changed
  // during the flash.
  Refresh();
}

void Selectable::OnCreate() {
  if (!target_graphic_) target_graphic_ = GetComponent<Graphic>();
}

void Selectable::OnEnable() {
  // Groups and selection may have changed while it was disabled, so both are read again before the
  // state is worked out.
  groups_allow_ = CanvasGroup::AllowInteraction(Box());
  selected_ = EventSystem::Current().CurrentSelectedObject() == &GetObject();
  DoStateTransition(CurrentState(), true);
}

void Selectable::OnDisable() { InstantClearState(); }

void Selectable::OnCanvasGroupChanged() { SetLook(groups_allow_, CanvasGroup::AllowInteraction(Box())); }

}  // namespace Engine
