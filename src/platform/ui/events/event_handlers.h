// The interfaces through which a component takes UI events. A pointer event goes to the nearest object, from the one
// that was hit upwards, that has an enabled handler of its kind, and there to all such handlers.
#pragma once

#include "platform/ui/events/pointer_event_data.h"

namespace Engine {

struct InputEvent;

// Enter and exit go to every object from the one under the pointer up to the root.
struct PointerEnterHandler {
  virtual ~PointerEnterHandler() = default;
  virtual void OnPointerEnter(const PointerEvent& event) = 0;
};

struct PointerExitHandler {
  virtual ~PointerExitHandler() = default;
  virtual void OnPointerExit(const PointerEvent& event) = 0;
};

struct PointerDownHandler {
  virtual ~PointerDownHandler() = default;
  virtual void OnPointerDown(const PointerEvent& event) = 0;
};

// Goes to the object that was pressed, wherever the pointer is by then. It comes early, and no click follows, when
// another object takes the drag.
struct PointerUpHandler {
  virtual ~PointerUpHandler() = default;
  virtual void OnPointerUp(const PointerEvent& event) = 0;
};

// After the release, if the pointer is still over the object.
struct PointerClickHandler {
  virtual ~PointerClickHandler() = default;
  virtual void OnPointerClick(const PointerEvent& event) = 0;
};

// At the press, to the object that would be dragged.
struct PotentialDragHandler {
  virtual ~PotentialDragHandler() = default;
  virtual void OnPotentialDrag(const PointerEvent& event) = 0;
};

struct BeginDragHandler {
  virtual ~BeginDragHandler() = default;
  virtual void OnBeginDrag(const PointerEvent& event) = 0;
};

// This is what makes an object accept drags; the other three drag notices go to the same object.
struct DragHandler {
  virtual ~DragHandler() = default;
  virtual void OnDrag(const PointerEvent& event) = 0;
};

struct EndDragHandler {
  virtual ~EndDragHandler() = default;
  virtual void OnEndDrag(const PointerEvent& event) = 0;
};

struct ScrollHandler {
  virtual ~ScrollHandler() = default;
  virtual void OnScroll(const PointerEvent& event) = 0;
};

// A press keeps the selection only if this is the nearest such handler. The remaining kinds go to the selected object.
struct SelectionHandler {
  virtual ~SelectionHandler() = default;
  virtual void OnSelect() = 0;
  virtual void OnDeselect() = 0;
};

// Key presses, typed text and compositions. True when the event was used: it is then no submit or cancel.
struct KeyHandler {
  virtual ~KeyHandler() = default;
  virtual bool OnKey(const InputEvent& event) = 0;
};

// The return key.
struct SubmitHandler {
  virtual ~SubmitHandler() = default;
  virtual void OnSubmit() = 0;
};

// The escape key. It goes to the nearest handler on or above the selected object.
struct CancelHandler {
  virtual ~CancelHandler() = default;
  virtual void OnCancel() = 0;
};

}  // namespace Engine
