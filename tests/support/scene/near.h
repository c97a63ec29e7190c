// Comparing vectors that are off by rounding.
#pragma once

#include <ostream>

#include <gmock/gmock.h>

#include "platform/base/vector.h"

namespace Testing {

MATCHER_P2(IsWithin, tolerance, expected, "is near " + expected.ToString("F4")) {
  *result_listener << arg.ToString("F4");
  return (arg - expected).Magnitude() <= tolerance;
}

inline auto IsAt(float x, float y, float z = 0, float tolerance = 1e-3f) {
  return IsWithin(tolerance, Engine::Vector3{x, y, z});
}

}  // namespace Testing
