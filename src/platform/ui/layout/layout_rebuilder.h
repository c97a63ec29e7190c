// Runs automatic layout. A change is laid out from the outermost of the layout groups that stand in an unbroken line
// above it, once, before the frame is drawn.
#pragma once

#include <vector>

#include "platform/ui/rect_transform.h"

namespace Engine {

class LayoutRebuilder {
 public:
  static void MarkLayoutForRebuild(RectTransform& box);
  // Lays out `root` and the groups that follow on from it.
  static void ForceRebuildLayoutImmediate(RectTransform& root);
  // Rebuilds what is marked, outer layouts first, and says how many there were.
  static int32_t RebuildMarked();

 private:
  // Raw, as these are only compared.
  std::vector<const RectTransform*> running_;
  std::vector<Ref<RectTransform>> marked_;
};

}  // namespace Engine
