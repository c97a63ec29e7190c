// Turns the pointer's events on a page's grid area into events of cells. Cells outside the grid are passed on too.
#pragma once

#include <cstdint>
#include <optional>

#include "editor/shell/grid/grid_converter.h"
#include "platform/base/event.h"
#include "platform/ui/events/event_handlers.h"

namespace Match3Editor {

class GridEventEmitter final : public Engine::UiComponent,
                               public Engine::PointerClickHandler,
                               public Engine::BeginDragHandler,
                               public Engine::DragHandler,
                               public Engine::EndDragHandler,
                               public Engine::PointerEnterHandler,
                               public Engine::PointerExitHandler {
 public:
  // Ends the stroke where it is, as losing the focus does. The rest of the gesture is ignored.
  void Interrupted() {
    if (brush_) EndStroke();
  }

  void OnPointerClick(const Engine::PointerEvent& event) override;
  void OnBeginDrag(const Engine::PointerEvent& event) override;
  void OnDrag(const Engine::PointerEvent& event) override;
  void OnEndDrag(const Engine::PointerEvent& event) override;
  void OnPointerEnter(const Engine::PointerEvent& event) override;
  void OnPointerExit(const Engine::PointerEvent& event) override;

  Engine::Ref<GridConverter> gridConverter;

  Engine::Event<Engine::Vector2Int> PointerClick;
  Engine::Event<Engine::Vector2Int> DragBegin;
  // For the stroke's first cell, and then whenever it reaches another.
  Engine::Event<Engine::Vector2Int> Dragging;
  Engine::Event<> DragEnded;
  // In every frame in which the pointer is over the area.
  Engine::Event<Engine::Vector2Int> Moving;
  Engine::Event<> MouseEnter;
  Engine::Event<> MouseExit;

 private:
  void Update() override;
  // Hidden under the pointer, it gets neither an exit nor the end of a drag.
  void OnDisable() override {
    hovered_ = false;
    Interrupted();
  }
  void OnApplicationFocus(bool focused) override;
  void EndStroke();

  // The button or finger whose stroke is under way. Meanwhile the others do nothing.
  std::optional<int32_t> brush_;
  float stroke_end_ = 0;
  bool hovered_ = false;
  Engine::Vector2Int last_grid_;
};

}  // namespace Match3Editor
