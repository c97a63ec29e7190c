/*
 * Chooses at the start of a drag whether the scroll view or its ancestors get it, and keeps that
 * choice until the drag ends. The potential drag comes before the choice, so it can go to both.
 */
#include "ui/events/nested_drag_scroll_rect.h"

#include "ui/events/do_for_parents.h"

namespace LumoKit::UI {

using namespace Engine;

void NestedDragScrollRect::OnPotentialDrag(const PointerEvent& event) {
  if (!disableRouteToParent) DoForParents(this, &PotentialDragHandler::OnPotentialDrag, event);
  ScrollRect::OnPotentialDrag(event);
}

void NestedDragScrollRect::OnBeginDrag(const PointerEvent& event) {
  const Vector2 step = Deref(event, "the pointer event").Delta;
  const float across = Mathf::Abs(step.x), up = Mathf::Abs(step.y);
  // When only vertical scrolling is on, a step of (8, 3) is routed, since 8 > 3; a step of (5, 5)
  // stays here.
  routeToParent = (!Horizontal && across > up) || (!Vertical && across < up);
  Routes() ? DoForParents(this, &BeginDragHandler::OnBeginDrag, event) : ScrollRect::OnBeginDrag(event);
}

void NestedDragScrollRect::OnDrag(const PointerEvent& event) {
  Routes() ? DoForParents(this, &DragHandler::OnDrag, event) : ScrollRect::OnDrag(event);
}

void NestedDragScrollRect::OnEndDrag(const PointerEvent& event) {
  Routes() ? DoForParents(this, &EndDragHandler::OnEndDrag, event) : ScrollRect::OnEndDrag(event);
  // Cleared last, as Routes() above still needs it to send the end where the beginning went.
  routeToParent = false;
}

}  // namespace LumoKit::UI
