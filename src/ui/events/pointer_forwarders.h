// Two components that report the presses and drags of their object to a script, through one event with a code.
#pragma once

#include "platform/scene/component.h"
#include "platform/ui/events/event_handlers.h"
#include "ui/shared_event.h"

namespace LumoKit::UI::Events {

class PointerForwarder : public Engine::Component,
                         public Engine::PointerDownHandler,
                         public Engine::PointerUpHandler,
                         public Engine::PotentialDragHandler,
                         public Engine::BeginDragHandler,
                         public Engine::DragHandler,
                         public Engine::EndDragHandler {
 public:
  enum Code : int32_t { kPressed = 2, kReleased = 3, kDragged = 5, kDragBegan = 13, kDragEnded = 14 };

  void OnPointerDown(const Engine::PointerEvent& event) override { Report(kPressed, event); }
  void OnPointerUp(const Engine::PointerEvent& event) override { Report(kReleased, event); }
  void OnPotentialDrag(const Engine::PointerEvent& /*event*/) override {}
  void OnBeginDrag(const Engine::PointerEvent& event) override { Report(kDragBegan, event); }
  void OnDrag(const Engine::PointerEvent& event) override { Report(kDragged, event); }
  void OnEndDrag(const Engine::PointerEvent& event) override { Report(kDragEnded, event); }

  SharedEvent<int32_t /*code*/, Engine::PointerEvent /*event*/> onEvent = kNoListeners;

 private:
  void Report(Code code, const Engine::PointerEvent& event) const {
    if (onEvent) onEvent->Invoke(code, event);
  }
};

// Keeps the drags to itself.
class TouchEventHandler : public PointerForwarder {};

// Can hand the drags on to its ancestors, so that a scroll view round it still scrolls. A listener may change that as
// it hears of a drag's beginning or step. The potential drag is always handed on.
class DragEventHandler : public PointerForwarder {
 public:
  void OnPotentialDrag(const Engine::PointerEvent& event) override;
  void OnBeginDrag(const Engine::PointerEvent& event) override;
  void OnDrag(const Engine::PointerEvent& event) override;
  void OnEndDrag(const Engine::PointerEvent& event) override;

  // For the scripts alone.
  bool horizontal = false;
  bool vertical = false;

  bool routeToParent = false;
  bool blockToParent = false;  // Wins over the above.

 private:
  bool Routes() const { return routeToParent && !blockToParent; }
  std::string_view ParentName() const;
};

}  // namespace LumoKit::UI::Events
