#include "platform/ui/layout/layout_rebuilder.h"

#include <algorithm>

#include "platform/base/log.h"
#include "platform/scene/world.h"
#include "platform/ui/hierarchy.h"
#include "platform/ui/layout/layout_group.h"

namespace Engine {
namespace {

// Layouts that keep disturbing each other go on in the next frame.
constexpr int32_t kMostRounds = 16;

void Run(LayoutController& controller, int32_t axis) {
  axis == 0 ? controller.SetLayoutHorizontal() : controller.SetLayoutVertical();
}

// From the leaves up. An object that sizes itself does so at once, so that the group above counts on its new size.
void Measure(RectTransform& box, int32_t axis) {
  LayoutGroup* group = FindEnabled<LayoutGroup>(box);
  if (group) {
    ForEachActiveChild(box, [&](RectTransform& child) { Measure(child, axis); });
    group->Measure(axis);
  }
  ForEachEnabled<LayoutController>(box, [&](LayoutController& controller) {
    if (&controller != group) Run(controller, axis);
  });
}

// From the root down.
void Control(RectTransform& box, int32_t axis) {
  LayoutGroup* group = FindEnabled<LayoutGroup>(box);
  if (!group) return;
  Run(*group, axis);
  ForEachActiveChild(box, [&](RectTransform& child) { Control(child, axis); });
}

// Null when no group places this box.
RectTransform* PlacerOf(RectTransform& box) {
  RectTransform* parent = box.ParentBox();
  return parent && FindEnabled<LayoutGroup>(*parent) ? parent : nullptr;
}

int32_t DepthOf(const Ref<RectTransform>& box) {
  int32_t depth = 0;
  for (Transform* above = box.Get(); above; above = ParentOf(*above)) ++depth;
  return depth;
}

}  // namespace

void LayoutRebuilder::MarkLayoutForRebuild(RectTransform& box) {
  auto& self = World::Get<LayoutRebuilder>();
  RectTransform* root = &box;
  for (RectTransform* next = root; next; next = PlacerOf(*next)) {
    root = next;
    // A running layout reaches everything that it resizes; only the size of its root concerns the layouts outside.
    if (root != &box && std::ranges::count(self.running_, root) > 0) return;
  }
  if (root->layout_marked_ || std::ranges::count(self.running_, root) > 0) return;
  if (!FindEnabled<LayoutController>(*root)) return;
  root->layout_marked_ = true;
  self.marked_.emplace_back(root);
}

void LayoutRebuilder::ForceRebuildLayoutImmediate(RectTransform& root) {
  auto& self = World::Get<LayoutRebuilder>();
  self.running_.push_back(&root);
  const ScopeExit done([&] { self.running_.pop_back(); });
  for (int32_t axis : {0, 1}) {
    Measure(root, axis);
    Control(root, axis);
  }
}

int32_t LayoutRebuilder::RebuildMarked() {
  auto& self = World::Get<LayoutRebuilder>();
  int32_t rebuilt = 0;
  for (int32_t round = 0; round < kMostRounds && !self.marked_.empty(); ++round) {
    std::vector<Ref<RectTransform>> roots = std::exchange(self.marked_, {});
    std::ranges::stable_sort(roots, {}, DepthOf);
    for (const auto& root : roots) {
      if (!root) continue;
      root->layout_marked_ = false;
      CatchAndLog([&] { ForceRebuildLayoutImmediate(*root); });
      ++rebuilt;
    }
  }
  return rebuilt;
}

}  // namespace Engine
