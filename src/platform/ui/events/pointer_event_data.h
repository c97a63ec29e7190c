// The state of one pointer (a mouse button or a finger), as handlers see it. The record is reused from event to event.
#pragma once

#include <cstdint>
#include <memory>

#include "platform/base/enum_names.h"
#include "platform/base/ref.h"
#include "platform/base/vector.h"

namespace Engine {

class Camera;
class SceneObject;

enum class PointerButton : int32_t { Left, Right, Middle };
LUMO_ENUM_NAMES(PointerButton, Left, Right, Middle)

struct RaycastResult {
  Ref<SceneObject> Target;  // Empty when nothing was hit.
  Ref<Camera> EventCamera;  // Empty on an overlay.
  Vector2 ScreenPosition;
  int32_t SortingLayer = 0;
  int32_t SortingOrder = 0;
};

struct PointerEventData {
  bool IsPrimary() const { return Button == PointerButton::Left; }
  Ref<Camera> PressEventCamera() const { return PointerPressRaycast.EventCamera; }
  Ref<Camera> EnterEventCamera() const { return PointerCurrentRaycast.EventCamera; }

  // A finger's number, or -1, -2, -3 for the left, right and middle mouse button.
  int32_t PointerId = -1;
  PointerButton Button = PointerButton::Left;
  // In screen pixels. Delta is the movement in this frame.
  Vector2 Position;
  Vector2 Delta;
  Vector2 PressPosition;
  // In wheel notches.
  Vector2 ScrollDelta;
  // 2 for the second press of a double click, and so on.
  int32_t ClickCount = 0;
  float ClickTime = 0;
  bool EligibleForClick = false;
  bool Dragging = false;
  // A handler of the potential drag clears it to be dragged from the first pixel on.
  bool UseDragThreshold = true;

  RaycastResult PointerCurrentRaycast;
  RaycastResult PointerPressRaycast;
  // The objects that get the release, the click and the drag.
  Ref<SceneObject> PointerPress;
  Ref<SceneObject> PointerClick;
  Ref<SceneObject> PointerDrag;
};

// Never null when it comes from the event system.
using PointerEvent = std::shared_ptr<PointerEventData>;

}  // namespace Engine
