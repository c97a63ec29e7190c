/*
 * Runs a node's life from first step to single release, and passes skips and stops on to collected
 * nodes. The flags are set before Init and Free are called, so a nested call cannot run either
 * twice.
 */
#include "farm/nodes/pelk_anim_base.h"

#include <utility>

namespace Match3::Mainland {

void PelkAnimBase::Step(float delta_time) {
  if (!over_ && !std::exchange(started_, true)) Init();
  if (!over_) Very(delta_time);
}

void PelkAnimBase::Skip() {
  if (over_) return;
  skip_ = true;
  Stop();
}

void PelkAnimBase::Stop() {
  if (!std::exchange(over_, true)) Free();
}

void PelkAnimCollection::Add(Node node) {
  if (node) nodes_.push_back(std::move(node));
}

void PelkAnimCollection::Skip() {
  // Works on a copy, since a skipped node may stop this collection and so empty the list.
  for (const Node& node : std::vector(nodes_)) node->Skip();
  PelkAnimBase::Skip();
}

void PelkAnimCollection::Free() {
  for (const Node& node : std::exchange(nodes_, {})) node->Stop();
}

}  // namespace Match3::Mainland
