// Bezier curves, and a chain of them that is travelled at even speed.
#pragma once

#include <vector>

#include "platform/base/vector.h"

namespace Engine {

template <class V>
constexpr V QuadraticBezier(V start, V control, V end, float t) {
  const float u = 1 - t;
  return start * (u * u) + control * (2 * t * u) + end * (t * t);
}

template <class V>
constexpr V CubicBezier(V start, V near_start, V near_end, V end, float t) {
  const float u = 1 - t;
  return start * (u * u * u) + near_start * (3 * u * u * t) + near_end * (3 * u * t * t) + end * (t * t * t);
}

struct PathPoint {
  Vector3 position;
  // Of length 1; zero on a path that has no length.
  Vector3 tangent;
};

class BezierPath {
 public:
  explicit BezierPath(Vector3 start = {}) : end_(start) {}

  void LineTo(Vector3 end);
  void CurveTo(Vector3 near_start, Vector3 near_end, Vector3 end);

  float Length() const { return marks_.empty() ? 0 : marks_.back().distance; }
  // At that fraction of the length. Beyond its ends the path goes straight on.
  PathPoint Evaluate(float fraction) const;

 private:
  struct Segment {
    Vector3 At(float t) const { return CubicBezier(start, near_start, near_end, end, t); }
    Vector3 DirectionAt(float t) const;

    Vector3 start, near_start, near_end, end;
  };
  // The stretch of a segment's parameter that ends `distance` along the path.
  struct Mark {
    float distance;
    uint32_t segment;
    float from, to;
  };

  void Add(const Segment& segment, int32_t stretches);

  Vector3 end_;
  std::vector<Segment> segments_;
  std::vector<Mark> marks_;
};

}  // namespace Engine
