/*
 * Passes the drag events of an object on to its ancestors. Begin, drag and end go through
 * PointerForwarder first and then up, if Routes() allows it.
 */
#include "ui/events/pointer_forwarders.h"

#include "core/kit/logging/lumo_log.h"
#include "ui/events/do_for_parents.h"

namespace LumoKit::UI::Events {

using namespace Engine;

void DragEventHandler::OnPotentialDrag(const PointerEvent& event) {
  // Goes up whatever the flags say, and without a call to the base class.
  DoForParents(this, &PotentialDragHandler::OnPotentialDrag, event);
}

void DragEventHandler::OnBeginDrag(const PointerEvent& event) {
  // A null event fails here, in Deref, before the base class or an ancestor sees it.
  LumoLog::DebugFormat("SCROLL: DragEventHandler.OnBeginDrag pid={0} path={1}{2}, block={3} route={4}",
                       Deref(event, "the pointer event").PointerId, ParentName(), Name(), blockToParent, routeToParent);
  PointerForwarder::OnBeginDrag(event);
  // Asked after the base call, so a listener that changes the flags there already decides about
  // this event.
  if (Routes()) DoForParents(this, &BeginDragHandler::OnBeginDrag, event);
}

void DragEventHandler::OnDrag(const PointerEvent& event) {
  PointerForwarder::OnDrag(event);
  if (Routes()) DoForParents(this, &DragHandler::OnDrag, event);
}

void DragEventHandler::OnEndDrag(const PointerEvent& event) {
  LumoLog::DebugFormat("SCROLL: DragEventHandler.OnEndDrag pid={0} path={1}{2}, route={3}",
                       Deref(event, "the pointer event").PointerId, ParentName(), Name(), routeToParent);
  // A listener that resets the flags for the next drag must not keep the end of this one from the ancestors.
  const bool routes = Routes();
  PointerForwarder::OnEndDrag(event);
  if (routes) DoForParents(this, &EndDragHandler::OnEndDrag, event);
}

std::string_view DragEventHandler::ParentName() const {
  const SceneObject* parent = GetObject().Parent();
  // An object at the root has no parent, and the log then shows its name alone.
  return parent ? std::string_view(parent->Name()) : "";
}

}  // namespace LumoKit::UI::Events
