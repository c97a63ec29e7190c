/*
 * Turns a frame's input events into calls on handler interfaces: a position is raycast, the hit
 * object is walked upwards to the nearest handler, and that object gets the notice. Each pointer
 * has one lasting record, which Move brings up to date before Press or Release reads it. Drag
 * movement is collected while events are handled and delivered afterwards as one step, or earlier
 * when a press or release needs it out of the way. Keys go to the selected object instead,
 * provided a press could still reach it.
 */
#include "platform/ui/events/event_system.h"

#include <algorithm>

#include "platform/input/gestures.h"
#include "platform/input/input.h"
#include "platform/scene/time.h"
#include "platform/scene/world.h"
#include "platform/ui/events/dispatch.h"
#include "platform/ui/events/graphic_raycaster.h"
#include "platform/ui/graphics/graphic.h"
#include "platform/ui/screen_projection.h"

namespace Engine {
namespace {

// Mouse ids count down from here (kMouse - button), so they cannot collide with finger numbers,
// which start at 0.
constexpr int32_t kMouse = -1;
constexpr int32_t kMouseButtons = 3;
constexpr float kDoubleClickSeconds = 0.3f;
// Fractions of a rectangle's sides: its middle, and its edges for when most of it is covered or cut off.
constexpr float kProbes[] = {0.5f, 0.01f, 0.99f};

}  // namespace

EventSystem::EventSystem() {
  // First, so that the recogniser sees the UI as the finger found it, before a handler has closed anything.
  Gestures::SetUIProbe([](Vector2 point) { return Current().Raycast(point).Target; });
  // The callback holds a bare `this`, so the system must stay at one address for as long as the
  // phase can run it.
  World::OnPhase(Phase::Events, [this] { Update(); });
}

EventSystem& EventSystem::Current() { return World::Get<EventSystem>(); }

void EventSystem::SetSelectedObject(Ref<SceneObject> object) {
  if (object == selected_) return;
  // The field already holds the new object when OnDeselect runs. A handler that selects something
  // else starts a nested call, which finishes before this one goes on.
  SendEvent(std::exchange(selected_, object), &SelectionHandler::OnDeselect);
  // Unless a handler has selected something else meanwhile.
  if (object == selected_) SendEvent(object, &SelectionHandler::OnSelect);
}

bool EventSystem::IsPointerOverObject(int32_t pointer_id) const {
  // Only primary pointers keep a hover chain, so the right and middle buttons, -2 and -3, are
  // looked up as -1.
  const auto found = pointers_.find(std::max(pointer_id, kMouse));
  return found != pointers_.end() && !found->second.hovered.empty();
}

RaycastResult EventSystem::Raycast(Vector2 screen_point) {
  GraphicRaycaster::RaycastAll(screen_point, hits_);
  return hits_.empty() ? RaycastResult{.ScreenPosition = screen_point} : hits_.front();
}

bool EventSystem::CanReach(Ref<SceneObject> object) {
  if (!object || !object->ActiveInHierarchy()) return false;
  // A hit on a descendant counts too, such as the label inside a button.
  const auto reaches = [&](Vector2 point) {
    const Ref<SceneObject> hit = Raycast(point).Target;
    return hit && hit->GetTransform().IsChildOf(object->GetTransform());
  };
  // The last presses too: all that shows of a tall field may lie between its middle and its edges.
  for (const auto& [id, pointer] : pointers_) {
    if (reaches(pointer.data->PressPosition)) return true;
  }
  for (const Ref<Graphic> graphic : object->GetComponentsInChildren<Graphic>()) {
    if (!graphic->RaycastTarget()) continue;
    RectTransform& box = graphic->Box();
    // A side that starts at 100 and is 200 wide is probed at 200, 102 and 298. Each graphic thus
    // costs up to nine raycasts, its centre first.
    const Rect area = ScreenProjection::Of(box).ToScreen(box, box.Rect());
    for (const float x : kProbes) {
      for (const float y : kProbes) {
        if (reaches({area.x + area.width * x, area.y + area.height * y})) return true;
      }
    }
  }
  return false;
}

std::span<const Vector2> EventSystem::DragTrail(const PointerEventData& event) const {
  // The span points into the pointer's trail or into the event record itself, so it must not be
  // kept after the handler returns: Drag clears the trail.
  const auto found = pointers_.find(event.PointerId);
  if (found == pointers_.end() || found->second.trail.empty()) return {&event.Position, 1};
  return found->second.trail;
}

EventSystem::Pointer& EventSystem::PointerOf(int32_t id) {
  // Entries are never removed, and a map keeps references to them valid while others are added, so
  // callers may hold a Pointer& across handler calls.
  const auto [entry, added] = pointers_.try_emplace(id);
  if (added) {
    entry->second.data->PointerId = id;
    // -1 gives Left, -2 Right and -3 Middle. Every finger counts as Left and is therefore primary.
    entry->second.data->Button = static_cast<PointerButton>(id < 0 ? kMouse - id : 0);
  }
  return entry->second;
}

void EventSystem::Update() {
  // Move adds to Delta, so it has to start each frame at zero.
  for (auto& [id, pointer] : pointers_) pointer.data->Delta = {};
  for (const InputEvent& event : Input::Events()) Handle(event);
  for (auto& [id, pointer] : pointers_) Drag(pointer);
  // Things come and go under a resting mouse too.
  if (mouse_seen_) Move(PointerOf(kMouse), PointerOf(kMouse).data->Position);
}

void EventSystem::Handle(const InputEvent& event) {
  using enum InputEvent::Kind;
  switch (event.kind) {
    case MouseMove: return MoveMouse(event.position);
    case MouseDown:
    case MouseUp: {
      if (event.button < 0 || event.button >= kMouseButtons) return;
      MoveMouse(event.position);
      Pointer& pointer = PointerOf(kMouse - event.button);
      // MoveMouse passes over a right or middle button that is not held, so its record is brought
      // to the position here, before Press uses it.
      Move(pointer, event.position);
      return event.kind == MouseDown ? Press(pointer) : Release(pointer);
    }
    case MouseWheel: {
      if (!Enabled) return;
      const PointerEvent data = PointerOf(kMouse).data;
      // With shift, a wheel without sideways movement scrolls sideways: {0, 2} becomes {-2, 0}.
      data->ScrollDelta = event.shift && event.scroll.x == 0 ? Vector2{-event.scroll.y, 0} : event.scroll;
      SendEvent(NearestHandler<ScrollHandler>(Raycast(data->Position).Target), &ScrollHandler::OnScroll, data);
      // The record is reused, and later events would otherwise still carry these notches.
      data->ScrollDelta = {};
      return;
    }
    case TouchDown:
    case TouchMove:
    case TouchUp: {
      Pointer& pointer = PointerOf(std::max(event.finger, 0));
      // The record still holds the place where this finger last was. Setting the position first
      // makes the step in Move zero, so the jump does not count as movement.
      if (event.kind == TouchDown) pointer.data->Position = event.position;
      Move(pointer, event.position);
      if (event.kind == TouchDown) Press(pointer);
      if (event.kind != TouchUp) return;
      Release(pointer);
      // A lifted finger is over nothing, so its exits are sent, but only after the release and
      // click.
      return Hover(pointer, {});
    }
    case KeyDown:
    case Text:
    case Composition: return Key(event);
    case KeyUp: return;
  }
}

void EventSystem::MoveMouse(Vector2 position) {
  // The first position seen is taken as it is, without a step from the initial one.
  if (!std::exchange(mouse_seen_, true)) PointerOf(kMouse).data->Position = position;
  for (int32_t button = 0; button < kMouseButtons; ++button) {
    Pointer& pointer = PointerOf(kMouse - button);
    if (button == 0 || pointer.down) Move(pointer, position);
  }
}

void EventSystem::Move(Pointer& pointer, Vector2 position) {
  const PointerEvent& data = pointer.data;
  const Vector2 step = position - std::exchange(data->Position, position);
  data->Delta += step;
  data->PointerCurrentRaycast = Raycast(position);
  if (data->IsPrimary()) Hover(pointer, data->PointerCurrentRaycast.Target);
  if (step == Vector2{} || !pointer.down || !data->PointerDrag) return;
  // Distance is measured straight from the press. With a threshold of 10 and a press at x = 100, a
  // move to 106 is dropped and one to 110 starts the trail. After that, coming back nearer does
  // not interrupt the drag.
  const bool far_enough =
      !data->UseDragThreshold || Vector2::Distance(position, data->PressPosition) >= PixelDragThreshold;
  if (far_enough || data->Dragging || !pointer.trail.empty()) pointer.trail.push_back(position);
}

void EventSystem::Hover(Pointer& pointer, Ref<SceneObject> target) {
  if (pointer.hovered.empty() ? !target : pointer.hovered.front() == target) return;
  std::vector<Ref<SceneObject>> chain;
  for (Transform* above = target ? &target->GetTransform() : nullptr; above; above = ParentOf(*above)) {
    chain.emplace_back(above->GetObject());
  }
  // Stored before any notice goes out, so handlers that ask about hovering see the new state.
  // Objects in both chains hear nothing: between two buttons of one panel, the panel gets neither
  // exit nor enter.
  const auto before = std::exchange(pointer.hovered, chain);
  for (const auto& object : before) {
    if (std::ranges::count(chain, object) == 0) SendEvent(object, &PointerExitHandler::OnPointerExit, pointer.data);
  }
  for (const auto& object : chain) {
    if (std::ranges::count(before, object) == 0) SendEvent(object, &PointerEnterHandler::OnPointerEnter, pointer.data);
  }
}

void EventSystem::Press(Pointer& pointer) {
  // A release can get lost, to another window for one.
  pointer.data->EligibleForClick = false;
  // With the click ruled out first, a press that is still open ends here with its up and
  // end-of-drag notices only. This happens even while the system is off.
  Release(pointer);
  if (!Enabled) return;

  PointerEventData& data = *pointer.data;
  const Ref<SceneObject> target = data.PointerCurrentRaycast.Target;
  // Compares with the previous press, whose values are overwritten below. The time runs from press
  // to press, so a third one 0.2 seconds after the second gives a ClickCount of 3.
  const bool repeats = target == data.PointerPressRaycast.Target &&
                       Time::UnscaledTime() - data.ClickTime < kDoubleClickSeconds &&
                       Vector2::Distance(data.Position, data.PressPosition) <= PixelDragThreshold;
  pointer.down = true;
  data.ClickCount = repeats ? data.ClickCount + 1 : 1;
  data.ClickTime = Time::UnscaledTime();
  data.Delta = {};
  data.PressPosition = data.Position;
  data.PointerPressRaycast = data.PointerCurrentRaycast;
  data.EligibleForClick = true;
  data.UseDragThreshold = true;
  data.PointerClick = NearestHandler<PointerClickHandler>(target);
  data.PointerDrag = NearestHandler<DragHandler>(target);
  // PointerPress is also what gets the release, so without a down handler the click object stands
  // in, and failing that the nearest one with an up handler.
  data.PointerPress = NearestHandler<PointerDownHandler>(target);
  if (!data.PointerPress) data.PointerPress = data.PointerClick;
  if (!data.PointerPress) data.PointerPress = NearestHandler<PointerUpHandler>(target);

  // Comes before the down notice, so that a selection made by its handler stays.
  if (NearestHandler<SelectionHandler>(target) != selected_) SetSelectedObject({});
  SendEvent(data.PointerPress, &PointerDownHandler::OnPointerDown, pointer.data);
  SendEvent(data.PointerDrag, &PotentialDragHandler::OnPotentialDrag, pointer.data);
}

// One step for all of a frame's moves: a mouse may report single pixels, which say little about its direction.
void EventSystem::Drag(Pointer& pointer) {
  if (pointer.trail.empty()) return;
  const PointerEvent& data = pointer.data;
  if (!data->Dragging) {
    SendEvent(data->PointerDrag, &BeginDragHandler::OnBeginDrag, data);
    data->Dragging = true;
    // When a scroll view takes the drag from a button inside it, the button gets its up notice now
    // and loses the click.
    if (data->PointerPress != data->PointerDrag) {
      SendEvent(data->PointerPress, &PointerUpHandler::OnPointerUp, data);
      data->PointerPress = {};
      data->EligibleForClick = false;
    }
  }
  SendEvent(data->PointerDrag, &DragHandler::OnDrag, data);
  // Only after OnDrag, whose handlers read the trail through DragTrail.
  pointer.trail.clear();
}

void EventSystem::Release(Pointer& pointer) {
  // Movement still waiting is delivered first, so that no OnDrag follows the up notice.
  Drag(pointer);
  if (!std::exchange(pointer.down, false)) return;
  const PointerEvent& data = pointer.data;
  SendEvent(data->PointerPress, &PointerUpHandler::OnPointerUp, data);
  // Handlers are compared, not hits: a press on a button's label and a release on its icon both
  // lead to the button and make a click.
  if (data->EligibleForClick &&
      data->PointerClick == NearestHandler<PointerClickHandler>(data->PointerCurrentRaycast.Target)) {
    SendEvent(data->PointerClick, &PointerClickHandler::OnPointerClick, data);
  }
  if (data->Dragging) SendEvent(data->PointerDrag, &EndDragHandler::OnEndDrag, data);
  // Reset before PointerWentUp, so its listeners find no drag and no target objects in the record.
  data->EligibleForClick = data->Dragging = false;
  data->PointerPress = data->PointerClick = data->PointerDrag = {};
  PointerWentUp.Invoke(data);
}

void EventSystem::Key(const InputEvent& event) {
  // Kept for the whole call: if a key handler changes the selection, submit and cancel still start
  // from the object that got the key.
  const Ref<SceneObject> target = selected_;
  if (!Enabled || !CanReach(target)) return;
  bool used = false;
  // A true from one handler is not undone by a later false, and one that throws leaves the result
  // as it was.
  ForEachEnabled<KeyHandler>(target->GetTransform(),
                             [&](KeyHandler& handler) { CatchAndLog([&] { used |= handler.OnKey(event); }); });
  if (used || event.kind != InputEvent::Kind::KeyDown) return;
  if (event.key == KeyCode::Return || event.key == KeyCode::KeypadEnter) SendEvent(target, &SubmitHandler::OnSubmit);
  if (event.key == KeyCode::Escape) SendEvent(NearestHandler<CancelHandler>(target), &CancelHandler::OnCancel);
}

}  // namespace Engine
