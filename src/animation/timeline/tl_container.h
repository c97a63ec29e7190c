// Nodes that run their children one after another, or side by side.
#pragma once

#include <cstdint>
#include <vector>

#include "animation/timeline/tl_node.h"

namespace Timeline {

class TlContainer : public TlNode {
 public:
  // Null is ignored.
  TlContainer& Add(TlNodePtr node);
  const std::vector<TlNodePtr>& Children() const { return _list; }
  int32_t ChildCount() const { return static_cast<int32_t>(_list.size()); }

  // Skips the children only: the container finds them over, and ends, in its next step.
  void Skip() override;
  void Stop() override;

 protected:
  // Steps the child unless it is over, and says whether it is over now.
  bool StepChild(size_t index, float delta_time);

 private:
  std::vector<TlNodePtr> _list;  // Only ever grows, also during a walk.
};

// A child that ends hands over within the same step, and the next one gets the same delta.
class TlSequence : public TlContainer {
 public:
  void Step(float delta_time) override;

 private:
  size_t _ix = 0;
};

class TlParallel : public TlContainer {
 public:
  // It ends with all children for 0, with any child for a negative number, and otherwise with the child of that
  // number, counted from 1. A step without such a child is an OutOfRangeError.
  explicit TlParallel(int32_t finish_condition) : _finishCondition(finish_condition) {}

  void Step(float delta_time) override;

 private:
  bool IsFinished(size_t children_over) const;

  int32_t _finishCondition;
};

}  // namespace Timeline
