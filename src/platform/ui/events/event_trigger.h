// Takes every kind of pointer event on its object and raises a listener list for each. So a drag or a turn of the wheel
// that starts here does not reach a scroll view above.
#pragma once

#include "platform/base/event.h"
#include "platform/ui/events/event_handlers.h"
#include "platform/ui/ui_component.h"

namespace Engine {

class EventTrigger : public UiComponent,
                     public PointerEnterHandler,
                     public PointerExitHandler,
                     public PointerDownHandler,
                     public PointerUpHandler,
                     public PointerClickHandler,
                     public PotentialDragHandler,
                     public BeginDragHandler,
                     public DragHandler,
                     public EndDragHandler,
                     public ScrollHandler {
 public:
  void OnPointerEnter(const PointerEvent& event) override { PointerEnter.Invoke(event); }
  void OnPointerExit(const PointerEvent& event) override { PointerExit.Invoke(event); }
  void OnPointerDown(const PointerEvent& event) override { PointerDown.Invoke(event); }
  void OnPointerUp(const PointerEvent& event) override { PointerUp.Invoke(event); }
  void OnPointerClick(const PointerEvent& event) override { PointerClick.Invoke(event); }
  void OnPotentialDrag(const PointerEvent& event) override { PotentialDrag.Invoke(event); }
  void OnBeginDrag(const PointerEvent& event) override { BeginDrag.Invoke(event); }
  void OnDrag(const PointerEvent& event) override { Drag.Invoke(event); }
  void OnEndDrag(const PointerEvent& event) override { EndDrag.Invoke(event); }
  void OnScroll(const PointerEvent& event) override { Scroll.Invoke(event); }

  Event<PointerEvent> PointerEnter;
  Event<PointerEvent> PointerExit;
  Event<PointerEvent> PointerDown;
  Event<PointerEvent> PointerUp;
  Event<PointerEvent> PointerClick;
  Event<PointerEvent> PotentialDrag;
  Event<PointerEvent> BeginDrag;
  Event<PointerEvent> Drag;
  Event<PointerEvent> EndDrag;
  Event<PointerEvent> Scroll;
};

}  // namespace Engine
