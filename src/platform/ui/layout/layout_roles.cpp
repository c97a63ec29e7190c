/*
 * Merges the sizes offered by an object's sources into one, voting on each number separately.
 */
#include "platform/ui/layout/layout_roles.h"

#include <algorithm>

#include "platform/ui/hierarchy.h"

namespace Engine {
namespace {

struct Vote {
  void Cast(float offered, int32_t offered_priority) {
    // A negative offer is dropped before its priority counts, so it cannot silence a lower source.
    if (offered < 0 || offered_priority < priority) return;
    value = offered_priority > priority ? offered : std::max(value, offered);
    priority = offered_priority;
  }

  float value = 0;
  int32_t priority = INT32_MIN;
};

}  // namespace

LayoutSize LayoutSizeOf(RectTransform& box, int32_t axis) {
  Vote min, preferred, flexible;
  ForEachEnabled<LayoutSource>(box, [&](LayoutSource& source) {
    const LayoutSize size = source.SizeOnAxis(axis);
    min.Cast(size.min, source.LayoutPriority());
    preferred.Cast(size.preferred, source.LayoutPriority());
    flexible.Cast(size.flexible, source.LayoutPriority());
  });
  // Preferred is raised to the minimum: 80 and 50 give 80 for both.
  return {min.value, std::max(min.value, preferred.value), flexible.value};
}

}  // namespace Engine
