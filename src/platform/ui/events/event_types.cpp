/*
 * Describes the pointer data, the two event components and the event system to the type registry,
 * under names that start with "Engine.". Components and records are registered member by member,
 * while the single event system appears as a class of statics that forward to the current
 * instance. A member that is not listed here is not part of the description, so additions to those
 * types need a line here too.
 */
#include "platform/reflect/describe.h"
#include "platform/render/camera.h"
#include "platform/ui/canvas.h"
#include "platform/ui/events/event_system.h"
#include "platform/ui/events/event_trigger.h"
#include "platform/ui/events/graphic_raycaster.h"
#include "platform/ui/ui_types.h"

namespace Engine {
namespace {

// Looked up on every use, so that no accessor below holds on to an instance.
EventSystem& Events() { return EventSystem::Current(); }

// Turns the output parameter into a return value. Each caller gets a list of its own, unlike
// EventSystem::Raycast, which reuses one buffer.
std::vector<RaycastResult> RaycastAll(Vector2 screen_point) {
  std::vector<RaycastResult> results;
  GraphicRaycaster::RaycastAll(screen_point, results);
  return results;
}

}  // namespace

void RegisterEventTypes(TypeRegistry& types) {
  types.Enum<PointerButton>("Engine.PointerButton");
  // A result built without arguments has an empty Target, which stands for no hit.
  types.Class<RaycastResult>("Engine.RaycastResult")
      .Constructor<>()
      .Field<&RaycastResult::Target>("Target")
      .Field<&RaycastResult::EventCamera>("EventCamera")
      .Field<&RaycastResult::ScreenPosition>("ScreenPosition")
      .Field<&RaycastResult::SortingLayer>("SortingLayer")
      .Field<&RaycastResult::SortingOrder>("SortingOrder");
  // The two cameras are computed from the stored raycasts, so they are properties with a getter
  // alone. The factory makes a shared pointer because that is the form, PointerEvent, in which
  // handlers take the record.
  types.Class<PointerEventData>("Engine.PointerEventData")
      .Field<&PointerEventData::PointerId>("PointerId")
      .Field<&PointerEventData::Button>("Button")
      .Field<&PointerEventData::Position>("Position")
      .Field<&PointerEventData::Delta>("Delta")
      .Field<&PointerEventData::PressPosition>("PressPosition")
      .Field<&PointerEventData::ScrollDelta>("ScrollDelta")
      .Field<&PointerEventData::ClickCount>("ClickCount")
      .Field<&PointerEventData::ClickTime>("ClickTime")
      .Field<&PointerEventData::EligibleForClick>("EligibleForClick")
      .Field<&PointerEventData::Dragging>("Dragging")
      .Field<&PointerEventData::UseDragThreshold>("UseDragThreshold")
      .Field<&PointerEventData::PointerCurrentRaycast>("PointerCurrentRaycast")
      .Field<&PointerEventData::PointerPressRaycast>("PointerPressRaycast")
      .Field<&PointerEventData::PointerPress>("PointerPress")
      .Field<&PointerEventData::PointerClick>("PointerClick")
      .Field<&PointerEventData::PointerDrag>("PointerDrag")
      .Property<&PointerEventData::PressEventCamera>("PressEventCamera")
      .Property<&PointerEventData::EnterEventCamera>("EnterEventCamera")
      .Factory<[] { return std::make_shared<PointerEventData>(); }>();
  // Its static RaycastAll is offered under the event system below instead.
  types.Class<GraphicRaycaster, UiComponent>("Engine.GraphicRaycaster").Requires<Canvas>();
  // Only the listener lists are registered, not the On... methods that raise them.
  types.Class<EventTrigger, UiComponent>("Engine.EventTrigger")
      .Field<&EventTrigger::PointerEnter>("PointerEnter")
      .Field<&EventTrigger::PointerExit>("PointerExit")
      .Field<&EventTrigger::PointerDown>("PointerDown")
      .Field<&EventTrigger::PointerUp>("PointerUp")
      .Field<&EventTrigger::PointerClick>("PointerClick")
      .Field<&EventTrigger::PotentialDrag>("PotentialDrag")
      .Field<&EventTrigger::BeginDrag>("BeginDrag")
      .Field<&EventTrigger::Drag>("Drag")
      .Field<&EventTrigger::EndDrag>("EndDrag")
      .Field<&EventTrigger::Scroll>("Scroll");
  // CurrentSelectedObject has no setter: a change goes through SetSelectedObject, which sends the
  // deselect and select notices. The default of -1 makes IsPointerOverObject ask about the mouse
  // when no pointer is given. The plus before each setter turns the lambda into a plain function
  // pointer.
  types.StaticClass("Engine.EventSystem")
      .StaticProperty<[] { return Events().Enabled; }, +[](bool enabled) { Events().Enabled = enabled; }>("Enabled")
      .StaticProperty<[] { return Events().PixelDragThreshold; },
                      +[](float pixels) { Events().PixelDragThreshold = pixels; }>("PixelDragThreshold")
      .StaticProperty<[] { return Events().CurrentSelectedObject(); }>("CurrentSelectedObject")
      .Static<[](Ref<SceneObject> object) { Events().SetSelectedObject(object); }>("SetSelectedObject")
      .Static<[](int32_t pointer) { return Events().IsPointerOverObject(pointer); }>("IsPointerOverObject")
      .Defaults(-1)
      .Static<&RaycastAll>("RaycastAll");
}

}  // namespace Engine
