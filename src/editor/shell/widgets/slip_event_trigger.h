// Tells a quick swipe up or down from any other drag. One that turns back is none.
#pragma once

#include <optional>

#include "platform/base/event.h"
#include "platform/ui/events/event_handlers.h"
#include "platform/ui/ui_component.h"

namespace Match3Editor {

class SlipEventTrigger final : public Engine::UiComponent,
                               public Engine::BeginDragHandler,
                               public Engine::DragHandler,
                               public Engine::EndDragHandler {
 public:
  void OnBeginDrag(const Engine::PointerEvent& event) override;
  void OnDrag(const Engine::PointerEvent& event) override;
  void OnEndDrag(const Engine::PointerEvent& event) override;

  Engine::Event<> SlipUp;
  Engine::Event<> SlipDown;

 private:
  struct Gesture {
    int32_t pointer = 0;
    double start_time = 0;
    float last_y = 0;
    float travelled = 0;
    bool turned_back = false;
  };

  // Hidden in the middle of a swipe, it gets no end of it.
  void OnDisable() override { gesture_.reset(); }

  std::optional<Gesture> gesture_;
};

}  // namespace Match3Editor
