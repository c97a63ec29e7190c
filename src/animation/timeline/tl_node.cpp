/*
 * Gives the timeline's base nodes their lifecycle: Step does the work until the node is over, and
 * Stop cleans up and marks it over. Skip records itself and then goes through the virtual Stop, so
 * cleanup code can ask IsSkip. Flags are raised before the hooks they guard, so a hook that
 * re-enters its node does not run twice.
 */
#include "animation/timeline/tl_node.h"

#include <utility>

namespace Timeline {

void TlNode::Skip() {
  skip_ = true;
  Stop();
}

void TlLifeNode::Step(float delta_time) {
  if (IsOver()) return;
  if (!std::exchange(_init, true)) Init();
  Vary(delta_time);
}

void TlLifeNode::Stop() {
  if (IsOver()) return;
  if (!std::exchange(_free, true)) Free();
  TlNode::Stop();
}

void TlOnceNode::Step(float) {
  if (IsOver() || std::exchange(_triggered, true)) return;
  Call();
  if (!_manualStop) Stop();
}

void TlOnceNode::Stop() {
  if (_mustCalled && !std::exchange(_triggered, true)) Call();
  TlNode::Stop();
}

void TlWrapNode::Step(float delta_time) {
  if (IsOver()) return;
  if (!std::exchange(_init, true)) Init();
  const TlNodePtr node = Running();
  node ? node->Step(delta_time) : Stop();
}

void TlWrapNode::Skip() {
  if (IsOver()) return;
  if (const TlNodePtr node = Running()) node->Skip();
  TlNode::Skip();
}

void TlWrapNode::Stop() {
  if (IsOver()) return;
  if (!std::exchange(_free, true)) Free();
  TlNode::Stop();
}

void TlWrapNode::Free() {
  if (const TlNodePtr node = Running()) node->Stop();
}

void TlDecorator::Step(float delta_time) {
  if (const TlNodePtr inner = _inner; !IsOver() && inner && !inner->IsOver()) inner->Step(delta_time);
}

void TlDecorator::Stop() {
  if (IsOver()) return;
  // Over first, so an inner node that stops its decorator in turn finds nothing left to do.
  TlNode::Stop();
  if (const TlNodePtr inner = std::exchange(_inner, nullptr)) inner->Stop();
}

}  // namespace Timeline
