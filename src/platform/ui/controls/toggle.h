// A control that is on or off, and the group that lets one of several be on.
#pragma once

#include <vector>

#include "platform/base/event.h"
#include "platform/ui/controls/selectable.h"

namespace Engine {

class ToggleGroup;

class Toggle : public Selectable, public PointerClickHandler, public SubmitHandler {
 public:
  bool IsOn() const { return on_; }
  // The others of its group go off, and tell their listeners, first.
  void SetIsOn(bool on) { Set(on, true); }
  void SetIsOnWithoutNotify(bool on) { Set(on, false); }
  // Seen while it is on.
  Ref<Graphic> CheckGraphic() const { return check_; }
  void SetCheckGraphic(Ref<Graphic> graphic);
  // It is a member while it is enabled.
  Ref<ToggleGroup> Group() const { return group_; }
  void SetGroup(Ref<ToggleGroup> group);

  void OnPointerClick(const PointerEvent& event) override;
  void OnSubmit() override;

  Event<bool /*on*/> OnValueChanged;

 protected:
  void OnEnable() override;
  void OnDisable() override;

 private:
  friend class ToggleGroup;

  void Set(bool on, bool notify);
  void ShowCheck();
  void Join();
  void Leave();
  ToggleGroup* ActiveGroup() const;

  bool on_ = false;
  Ref<Graphic> check_;
  Ref<ToggleGroup> group_;
};

// It never turns a toggle on by itself: at first none need be.
class ToggleGroup : public UiComponent {
 public:
  Ref<Toggle> ActiveToggle() const;
  bool AnyTogglesOn() const { return static_cast<bool>(ActiveToggle()); }
  void SetAllTogglesOff(bool notify = true) { TurnOffAllBut(nullptr, notify); }

  // Whether the toggle that is on may be turned off.
  bool AllowSwitchOff = false;

 private:
  friend class Toggle;

  void TurnOffAllBut(const Toggle* kept, bool notify);

  std::vector<Ref<Toggle>> toggles_;
};

}  // namespace Engine
