#include "editor/shell/grid/grid_event_emitter.h"

#include "platform/input/input.h"
#include "platform/scene/time.h"
#include "platform/ui/events/event_system.h"

namespace Match3Editor {

using namespace Engine;

void GridEventEmitter::OnPointerClick(const PointerEvent& event) {
  // The release that ends a drag is no click, even when the stroke was interrupted. Nor is that of another button which
  // went down during the stroke.
  if (!brush_ && !event->Dragging && event->ClickTime >= stroke_end_)
    PointerClick.Invoke(gridConverter->ScreenToGrid(event->Position));
}

void GridEventEmitter::OnBeginDrag(const PointerEvent& event) {
  if (brush_) return;
  brush_ = event->PointerId;
  // Where it was pressed, which may be another cell than the one in which it became a drag.
  last_grid_ = gridConverter->ScreenToGrid(event->PressPosition);
  DragBegin.Invoke(last_grid_);
  Dragging.Invoke(last_grid_);
}

void GridEventEmitter::OnDrag(const PointerEvent& event) {
  // A quick stroke crosses several cells in one frame.
  for (const Vector2 position : EventSystem::Current().DragTrail(*event)) {
    if (brush_ != event->PointerId) return;
    const Vector2Int cell = gridConverter->ScreenToGrid(position);
    if (std::exchange(last_grid_, cell) != cell) Dragging.Invoke(cell);
  }
}

void GridEventEmitter::OnEndDrag(const PointerEvent& event) {
  if (brush_ == event->PointerId) EndStroke();
}

void GridEventEmitter::EndStroke() {
  brush_.reset();
  stroke_end_ = Time::UnscaledTime();
  DragEnded.Invoke();
}

void GridEventEmitter::OnPointerEnter(const PointerEvent&) {
  hovered_ = true;
  MouseEnter.Invoke();
}

void GridEventEmitter::OnPointerExit(const PointerEvent&) {
  hovered_ = false;
  MouseExit.Invoke();
}

void GridEventEmitter::Update() {
  if (hovered_) Moving.Invoke(gridConverter->ScreenToGrid(Input::MousePosition().XY()));
}

void GridEventEmitter::OnApplicationFocus(bool focused) {
  if (!focused) Interrupted();
}

}  // namespace Match3Editor
