// Random numbers for play and effects: one seed gives the same sequence on every machine. Secrets come from digest.h.
#pragma once

#include <cstdint>
#include <iterator>
#include <utility>

#include "platform/base/vector.h"

namespace Engine {

class Random {
 public:
  // Seeded by the system.
  Random();
  explicit Random(uint64_t seed) : state_(seed) {}

  // The main thread's generator. A test seeds it to make a run repeat.
  static Random& Shared();

  void Seed(uint64_t seed) { state_ = seed; }
  uint64_t NextBits();
  // From 0 up to, but never, 1.
  float Value();
  // From `min` up to, but never, `max`; `min` when they are equal. The limits may come in either order.
  int32_t Range(int32_t min, int32_t max);
  float Range(float min, float max);
  Vector2 InsideUnitCircle();

  template <class Container>
  void Shuffle(Container& items) {
    for (size_t left = std::size(items); left > 1; --left) {
      std::swap(items[left - 1], items[static_cast<size_t>(NextBits() % left)]);
    }
  }

 private:
  uint64_t state_;
};

}  // namespace Engine
