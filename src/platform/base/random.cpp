/*
 * Draws numbers from one 64-bit counter that NextBits advances and scrambles. The other methods
 * build on it, so how many draws a call makes is part of the sequence a seed gives.
 */
#include "platform/base/random.h"

#include <cstdlib>
#include <cstring>

#include "platform/base/digest.h"

namespace Engine {

Random::Random() { std::memcpy(&state_, SecureRandomBytes(sizeof state_).data(), sizeof state_); }

Random& Random::Shared() {
  static Random shared;
  return shared;
}

// SplitMix64: every seed is a good one.
uint64_t Random::NextBits() {
  uint64_t bits = state_ += 0x9E3779B97F4A7C15;
  bits = (bits ^ (bits >> 30)) * 0xBF58476D1CE4E5B9;
  bits = (bits ^ (bits >> 27)) * 0x94D049BB133111EB;
  return bits ^ (bits >> 31);
}

// Keeps 24 bits, which a float holds exactly, so rounding cannot reach 1.
float Random::Value() { return static_cast<float>(NextBits() >> 40) * 0x1p-24f; }

int32_t Random::Range(int32_t min, int32_t max) {
  if (min == max) return min;
  const int64_t span = int64_t{max} - min;
  const auto steps = static_cast<int64_t>(NextBits() % static_cast<uint64_t>(std::abs(span)));
  // Range(5, 2) has a span of -3 and gives 5, 4 or 3.
  return static_cast<int32_t>(span > 0 ? min + steps : min - steps);
}

float Random::Range(float min, float max) { return Mathf::LerpUnclamped(min, max, Value()); }

Vector2 Random::InsideUnitCircle() {
  while (true) {
    const Vector2 point{Range(-1.0f, 1.0f), Range(-1.0f, 1.0f)};
    // Points in the square's corners are drawn again, which keeps the spread even.
    if (point.SqrMagnitude() <= 1) return point;
  }
}

}  // namespace Engine
