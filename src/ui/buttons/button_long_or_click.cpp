/*
 * Times a press by polling: the press stores its start time, Update compares that with the
 * threshold, and the flag that a long press sets makes Press drop the click. Leaving the button or
 * disabling it ends the timing.
 */
#include "ui/buttons/button_long_or_click.h"

#include "platform/scene/time.h"

namespace LumoKit::UI {

using namespace Engine;

void ButtonLongOrClick::OnPointerDown(const PointerEvent& event) {
  ButtonBase::OnPointerDown(event);
  if (!Accepts(event)) return;
  if (onPointerDown) onPointerDown->Invoke(event);
  // A listener may have disabled the button, which then hears of no release.
  isPointerDown = IsActive();
  longPressTriggered = false;
  timePressStarted = Time::NowAsDouble();
}

void ButtonLongOrClick::OnPointerUp(const PointerEvent& event) {
  ButtonBase::OnPointerUp(event);
  if (event->IsPrimary()) isPointerDown = false;
  if (Accepts(event) && onPointerUp) onPointerUp->Invoke(event);
}

void ButtonLongOrClick::OnPointerExit(const PointerEvent& event) {
  ButtonBase::OnPointerExit(event);
  isPointerDown = longPressTriggered = false;
  if (onPointerExit) onPointerExit->Invoke(event);
}

void ButtonLongOrClick::Press(const PointerEvent& event) {
  if (!longPressTriggered) ButtonBase::Press(event);
}

void ButtonLongOrClick::OnDisable() {
  isPointerDown = false;
  ButtonBase::OnDisable();
}

void ButtonLongOrClick::Update() {
  // The comparison is strict: with a threshold of 1, a press at 10.0 fires on the first update
  // after 11.0.
  if (!isPointerDown || longPressTriggered || !(Time::NowAsDouble() - timePressStarted > durationThreshold)) return;
  // Set before the listeners run, so that one that throws is not called again on the next update.
  longPressTriggered = true;
  Deref(onLongPress, "onLongPress").Invoke();
}

}  // namespace LumoKit::UI
