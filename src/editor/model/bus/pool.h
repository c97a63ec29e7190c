// Spare objects, handed out oldest first, and a way to make one when none is left.
#pragma once

#include <deque>
#include <utility>

#include "platform/base/delegate.h"

namespace Match3Editor {

template <class T>
class Pool {
 public:
  explicit Pool(Engine::Delegate<T()> generator) : generator_(std::move(generator)) {}

  T Generate() {
    if (spare_.empty()) return generator_();
    T object = std::move(spare_.front());
    spare_.pop_front();
    return object;
  }

  void Recycle(T object) { spare_.push_back(std::move(object)); }

 private:
  Engine::Delegate<T()> generator_;
  std::deque<T> spare_;
};

}  // namespace Match3Editor
