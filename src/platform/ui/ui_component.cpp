/*
 * Asks for a new layout of a component's box, and passes notices to the active components on and
 * below a transform.
 */
#include "platform/ui/ui_component.h"

#include "platform/ui/layout/layout_rebuilder.h"

namespace Engine {

void UiComponent::SetLayoutDirty() {
  // An object that is inactive in the hierarchy is passed over.
  if (GetObject().ActiveInHierarchy()) LayoutRebuilder::MarkLayoutForRebuild(Box());
}

void NotifyBelow(Transform& root, void (UiComponent::*notice)()) {
  for (const Ref<UiComponent>& component : root.GetComponentsInChildren<UiComponent>()) {
    // Tested right before each call, as an earlier notice may have disabled or destroyed this
    // component.
    if (component && component->IsActive()) (component.Get()->*notice)();
  }
}

}  // namespace Engine
