// What drawing a canvas and hitting it with a pointer have in common: what an object inherits from those above it.
#pragma once

#include "platform/ui/canvas.h"
#include "platform/ui/canvas_group.h"
#include "platform/ui/hierarchy.h"

namespace Engine {

struct GroupState {
  // Groups reach into a nested canvas that sorts itself; masks do not.
  static GroupState Above(Transform& transform) {
    Transform* parent = ParentOf(transform);
    return parent ? Above(*parent).With(PartsOf(*parent).group) : GroupState{};
  }

  GroupState With(const CanvasGroup* group) const {
    if (!group) return *this;
    const GroupState outer = group->IgnoreParentGroups() ? GroupState{} : *this;
    return {outer.alpha * group->Alpha(), outer.blocks_raycasts && group->BlocksRaycasts()};
  }

  float alpha = 1;
  bool blocks_raycasts = true;
};

// Whether a child belongs to the canvas that is being walked.
inline bool IsDrawnWithParent(Transform& child) {
  if (!child.GetObject().ActiveSelf()) return false;
  const UiParts& parts = PartsOf(child);
  return !parts.hidden && !(parts.canvas && parts.canvas->OverrideSorting);
}

}  // namespace Engine
