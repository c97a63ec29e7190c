/*
 * A click, a submit or a setter ends in Set, which changes the flag and the check graphic, turns
 * off the rest of the group and only then tells its own listeners. A toggle is in its group's list
 * only between Join and Leave, so a disabled one is not turned off with the others.
 */
#include "platform/ui/controls/toggle.h"

#include <algorithm>

namespace Engine {

void Toggle::SetCheckGraphic(Ref<Graphic> graphic) {
  check_ = graphic;
  ShowCheck();
}

void Toggle::SetGroup(Ref<ToggleGroup> group) {
  if (group == group_) return;
  // Leave works on group_, so it must run before the new group replaces the old.
  Leave();
  group_ = group;
  if (IsActive()) Join();
}

ToggleGroup* Toggle::ActiveGroup() const { return IsActive() && group_ && group_->Enabled() ? group_.Get() : nullptr; }

void Toggle::Set(bool on, bool notify) {
  ToggleGroup* group = ActiveGroup();
  // This keeps the user from turning off the group's last toggle. TurnOffAllBut clears on_
  // directly and so is not stopped by it.
  if (on == on_ || (!on && group && !group->AllowSwitchOff)) return;
  on_ = on;
  ShowCheck();
  if (on && group) group->TurnOffAllBut(this, notify);
  // A listener of another toggle may have changed this one back during TurnOffAllBut; the outdated
  // value is then not announced.
  if (notify && on_ == on) OnValueChanged.Invoke(on);
}

void Toggle::ShowCheck() {
  if (check_) check_->CrossFadeAlpha(on_ ? 1 : 0, 0, true);
}

void Toggle::OnPointerClick(const PointerEvent& event) {
  if (Accepts(event)) SetIsOn(!on_);
}

void Toggle::OnSubmit() {
  if (IsUsable()) SetIsOn(!on_);
}

void Toggle::Join() {
  if (!group_) return;
  group_->toggles_.emplace_back(this);
  // One that joins while on wins over any already on.
  if (on_ && ActiveGroup()) group_->TurnOffAllBut(this, true);
}

void Toggle::Leave() {
  if (group_) std::erase(group_->toggles_, Ref<Toggle>(this));
}

void Toggle::OnEnable() {
  Selectable::OnEnable();
  ShowCheck();
  Join();
}

void Toggle::OnDisable() {
  Leave();
  Selectable::OnDisable();
}

Ref<Toggle> ToggleGroup::ActiveToggle() const {
  const auto found = std::ranges::find_if(toggles_, [](const auto& toggle) { return toggle && toggle->IsOn(); });
  return found == toggles_.end() ? nullptr : *found;
}

void ToggleGroup::TurnOffAllBut(const Toggle* kept, bool notify) {
  // Walks a copy, because a listener may enable or disable toggles and so change the list.
  for (const Ref<Toggle>& toggle : std::vector(toggles_)) {
    // A listener may have turned a third one on, which then has the last word.
    if (kept && !kept->on_) return;
    if (!toggle || toggle == kept || !std::exchange(toggle->on_, false)) continue;
    toggle->ShowCheck();
    if (notify) toggle->OnValueChanged.Invoke(false);
  }
}

}  // namespace Engine
