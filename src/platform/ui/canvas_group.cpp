/*
 * Enters an active group in its box's Parts and tells the components on and below it when their
 * permission to interact may have changed.
 */
#include "platform/ui/canvas_group.h"

#include "platform/ui/hierarchy.h"

namespace Engine {

void CanvasGroup::SetInteractable(bool interactable) {
  if (Change(interactable_, interactable) && IsActive()) Announce();
}

void CanvasGroup::SetIgnoreParentGroups(bool ignore) {
  if (Change(ignore_parent_groups_, ignore) && IsActive()) Announce();
}

// The nearest group that forbids interaction or ignores its parents decides. An allowing group
// that ignores its parents thus overrules a forbidding one above it.
bool CanvasGroup::AllowInteraction(Transform& transform) {
  for (Transform* above = &transform; above; above = ParentOf(*above)) {
    const CanvasGroup* group = PartsOf(*above).group;
    if (group && (!group->interactable_ || group->ignore_parent_groups_)) return group->interactable_;
  }
  return true;
}

void CanvasGroup::OnEnable() {
  Box().Parts.group = this;
  Announce();
}

void CanvasGroup::OnDisable() {
  Box().Parts.group = nullptr;
  Announce();
}

void CanvasGroup::Announce() { NotifyBelow(Box(), &UiComponent::OnCanvasGroupChanged); }

}  // namespace Engine
