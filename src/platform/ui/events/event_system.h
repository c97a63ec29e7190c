// Turns each frame's input into UI events (event_handlers.h), before any Update, and holds the selection. There is one
// for the whole process; no scene needs to bring it.
#pragma once

#include <map>
#include <span>
#include <vector>

#include "platform/base/event.h"
#include "platform/ui/events/pointer_event_data.h"

namespace Engine {

struct InputEvent;

class EventSystem {
 public:
  EventSystem();
  static EventSystem& Current();

  Ref<SceneObject> CurrentSelectedObject() const { return selected_ ? selected_ : nullptr; }
  void SetSelectedObject(Ref<SceneObject> object);

  // Whether a graphic lies under the mouse, or under the finger of this number.
  bool IsPointerOverObject(int32_t pointer_id = -1) const;
  // The foremost hit, as the canvases stand now.
  RaycastResult Raycast(Vector2 screen_point);
  // Whether a press somewhere would hit the object or one below it. The selected object takes keys only then.
  bool CanReach(Ref<SceneObject> object);

  // For a drag handler, which is called once a frame: the positions that the pointer went through in this step, up to
  // its present one. They begin where the drag did. Outside a step there is only the event's position.
  std::span<const Vector2> DragTrail(const PointerEventData& event) const;

  // A pressed pointer has gone up, and all its handlers have heard of it. For whoever a handler passed the drag on to:
  // the handler may be gone by then, and the end of the drag with it.
  Event<const PointerEvent&> PointerWentUp;

  // While off, no press, wheel or key event is delivered; what is already held still gets its release.
  bool Enabled = true;
  // How far a pressed pointer moves before it drags.
  float PixelDragThreshold = 10;

 private:
  struct Pointer {
    PointerEvent data = std::make_shared<PointerEventData>();
    std::vector<Ref<SceneObject>> hovered;  // From the object under it up to the root.
    std::vector<Vector2> trail;             // Of the drag step that is yet to be delivered.
    bool down = false;
  };

  void Update();
  void Handle(const InputEvent& event);
  Pointer& PointerOf(int32_t id);
  void MoveMouse(Vector2 position);
  void Move(Pointer& pointer, Vector2 position);
  void Hover(Pointer& pointer, Ref<SceneObject> target);
  void Press(Pointer& pointer);
  void Drag(Pointer& pointer);
  void Release(Pointer& pointer);
  void Key(const InputEvent& event);

  std::map<int32_t, Pointer> pointers_;
  std::vector<RaycastResult> hits_;
  Ref<SceneObject> selected_;
  // Touch screens have no mouse, whose resting place would hover.
  bool mouse_seen_ = false;
};

}  // namespace Engine
