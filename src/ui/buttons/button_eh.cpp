#include "ui/buttons/button_eh.h"

#include "core/kit/logging/lumo_log.h"
#include "platform/motion/clips/animator.h"
#include "platform/scene/time.h"
#include "platform/scene/waits.h"
#include "platform/ui/canvas_group.h"
#include "platform/ui/events/event_system.h"
#include "platform/ui/hierarchy.h"

namespace LumoKit::UI {

using namespace Engine;

void ButtonEh::SetInteractable(bool interactable) {
  if (!Change(m_Interactable, interactable)) return;
  EventSystem& events = EventSystem::Current();
  if (!interactable && events.CurrentSelectedObject() == &GetObject()) events.SetSelectedObject({});
  ShowCurrentState();
}

Ref<Animator> ButtonEh::Animator() {
  if (!_animator) _animator = GetComponent<Engine::Animator>();
  return _animator;
}

void ButtonEh::OnPointerDown(const PointerEvent& event) {
  if (!Deref(event, "the pointer event").IsPrimary()) return;
  if (IsInteractable()) EventSystem::Current().SetSelectedObject(GetObject());
  _pointerDown = true;
  _pointerHoldingElapsed = 0;
  Reevaluate();
  EmitEvent(event, ButtonEventType::Pressed);
}

void ButtonEh::OnPointerUp(const PointerEvent& event) {
  if (!Deref(event, "the pointer event").IsPrimary()) return;
  _pointerDown = false;
  Reevaluate();
  EmitEvent(event, ButtonEventType::Released);
}

void ButtonEh::OnSubmit() {
  if (!IsUsable()) return;
  DoStateTransition(SelectionState::Pressed, false);
  StartCoroutine(FinishSubmit(colors.FadeDuration));
}

Task<> ButtonEh::FinishSubmit(float seconds) {
  if (seconds > 0) co_await RealSeconds(seconds);
  ShowCurrentState();
}

void ButtonEh::Update() {
  if (!_pointerDown || !_pointerHolding) return;
  _pointerHoldingElapsed += Time::DeltaTime();
  if (_pointerHoldingElapsed > _pointerHoldingDelay) EmitEvent(nullptr, ButtonEventType::Holding);
}

void ButtonEh::EmitEvent(const PointerEvent& event, ButtonEventType type) {
  if (!IsUsable()) return;
  LumoLog::DebugFormat("ui/button/> {0}", type);
  if (buttonEvent) buttonEvent->Invoke(event, type);
}

void ButtonEh::Reevaluate() {
  if (IsUsable()) ShowCurrentState();
}

void ButtonEh::ShowCurrentState(bool instant) {
  using enum SelectionState;
  DoStateTransition(!IsInteractable() ? Disabled : _pointerDown ? Pressed : Normal, instant);
}

void ButtonEh::DoStateTransition(SelectionState state, bool instant) {
  if (GetObject().ActiveInHierarchy()) Show(colors.For(state), spriteSet.For(state), stateNames.For(state), instant);
}

void ButtonEh::Show(Color tint, std::shared_ptr<Sprite> sprite, std::string_view state_name, bool instant) {
  if (transition == Transition::ColorTint && targetGraphic) {
    targetGraphic->CrossFadeColor(tint, instant ? 0 : colors.FadeDuration, true, true);
  } else if (transition == Transition::SpriteSwap && Image()) {
    Image()->SetOverrideSprite(std::move(sprite));
  } else if (transition == Transition::Animation) {
    DoAnimation(state_name);
  }
}

void ButtonEh::DoAnimation(std::string_view name) {
  if (name.empty() || !GetObject().ActiveInHierarchy()) return;
  if (const auto animator = Animator(); animator && animator->IsActiveAndEnabled()) animator->PlayControlState(name);
}

bool ButtonEh::GroupsPermit() const {
  bool permit = true, last = false;
  for (Transform* above = &GetTransform(); above && permit && !last; above = ParentOf(*above)) {
    ForEachComponent<CanvasGroup>(*above, [&](const CanvasGroup& group) {
      permit &= group.Interactable();
      last |= group.IgnoreParentGroups();
    });
  }
  return permit;
}

void ButtonEh::OnCanvasGroupChanged() {
  if (Change(m_GroupsPermit, GroupsPermit())) ShowCurrentState();
}

void ButtonEh::OnCreate() {
  if (!targetGraphic) targetGraphic = GetComponent<Graphic>();
}

void ButtonEh::OnEnable() {
  // A disabled component hears nothing of its groups.
  m_GroupsPermit = GroupsPermit();
  _pointerDown = false;
  ShowCurrentState(true);
}

void ButtonEh::OnDisable() {
  _pointerDown = false;
  Show(Color::White(), nullptr, stateNames.Normal, true);
}

}  // namespace LumoKit::UI
