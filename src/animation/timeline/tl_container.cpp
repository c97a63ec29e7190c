/*
 * Drives child nodes in sequence or in parallel, and passes skips and stops on to them.
 */
#include "animation/timeline/tl_container.h"

#include "platform/base/checked.h"

namespace Timeline {

TlContainer& TlContainer::Add(TlNodePtr node) {
  if (node) _list.push_back(std::move(node));
  return *this;
}

void TlContainer::Skip() {
  if (IsOver()) return;
  // Walked by index, since a child's callback may add to the list and invalidate iterators.
  for (size_t i = 0; i < _list.size(); ++i) {
    // A child that has not started needs its Init to have an end state.
    _list[i]->Step(0);
    _list[i]->Skip();
  }
}

void TlContainer::Stop() {
  if (IsOver()) return;
  // The container ends first, so a child that stops it again returns at the check above.
  TlNode::Stop();
  for (size_t i = 0; i < _list.size(); ++i) _list[i]->Stop();
}

bool TlContainer::StepChild(size_t index, float delta_time) {
  TlNode& child = *_list[index];
  if (!child.IsOver()) child.Step(delta_time);
  return child.IsOver();
}

void TlSequence::Step(float delta_time) {
  for (; !IsOver() && _ix < Children().size(); ++_ix) {
    if (!StepChild(_ix, delta_time)) return;
  }
  Stop();
}

void TlParallel::Step(float delta_time) {
  if (IsOver()) return;
  size_t over = 0;
  for (size_t i = 0; i < Children().size(); ++i) over += StepChild(i, delta_time);
  if (IsFinished(over)) Stop();
}

bool TlParallel::IsFinished(size_t children_over) const {
  // Without children, 0 ends at once, while a negative condition does not. A condition of 2 looks
  // at Children()[1].
  if (_finishCondition == 0) return children_over == Children().size();
  return _finishCondition < 0 ? children_over > 0 : Engine::At(Children(), _finishCondition - 1)->IsOver();
}

}  // namespace Timeline
