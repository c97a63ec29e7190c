// Lets the pointer hit the graphics of the canvas on its object, and of the canvases inside that one.
#pragma once

#include <vector>

#include "platform/ui/events/pointer_event_data.h"
#include "platform/ui/ui_component.h"

namespace Engine {

class GraphicRaycaster : public UiComponent {
 public:
  // Replaces `results` with all that lies under a screen point, on every canvas, the foremost first.
  static void RaycastAll(Vector2 screen_point, std::vector<RaycastResult>& results);

 protected:
  void OnEnable() override;
};

}  // namespace Engine
