// A scroll view for nesting crosswise: a drag whose first step runs across the axes that it scrolls goes, whole, to its
// ancestors. A RecyclingList drives it like any other scroll view.
#pragma once

#include "platform/ui/controls/scroll_rect.h"

namespace LumoKit::UI {

class NestedDragScrollRect : public Engine::ScrollRect {
 public:
  void OnPotentialDrag(const Engine::PointerEvent& event) override;
  void OnBeginDrag(const Engine::PointerEvent& event) override;
  void OnDrag(const Engine::PointerEvent& event) override;
  void OnEndDrag(const Engine::PointerEvent& event) override;

  bool disableRouteToParent = false;

 private:
  bool Routes() const { return routeToParent && !disableRouteToParent; }

  bool routeToParent = false;  // The present drag began crosswise.
};

}  // namespace LumoKit::UI
