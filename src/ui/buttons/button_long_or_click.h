// A button that also tells of presses, releases and long presses. After a long press it does not click, nor submit,
// until it is pressed again or the pointer leaves.
#pragma once

#include "ui/buttons/button.h"

namespace LumoKit::UI {

class ButtonLongOrClick : public ButtonBase {
 public:
  void OnPointerDown(const Engine::PointerEvent& event) override;
  void OnPointerUp(const Engine::PointerEvent& event) override;
  void OnPointerExit(const Engine::PointerEvent& event) override;

  float durationThreshold = 1;  // Scaled seconds.

  ButtonClickedEvent onPointerDown = kNoListeners;
  ButtonClickedEvent onPointerUp = kNoListeners;
  ButtonClickedEvent onPointerExit = kNoListeners;
  // A long press raises a NullReferenceError when this is null.
  SharedEvent<> onLongPress = kNoListeners;

 protected:
  void Press(const Engine::PointerEvent& event) override;
  void OnDisable() override;

 private:
  void Update() override;

  bool isPointerDown = false;
  bool longPressTriggered = false;
  double timePressStarted = 0;
};

}  // namespace LumoKit::UI
