/*
 * Turns knots into a chain of Bezier curves and finds points along it. Both setters rebuild the
 * whole path, so Evaluate and Length only read it.
 */
#include "platform/motion/spline.h"

#include "platform/scene/transform.h"

namespace Engine {

void SplineContainer::SetKnots(std::vector<SplineKnot> knots) {
  knots_ = std::move(knots);
  Rebuild();
}

void SplineContainer::SetClosed(bool closed) {
  closed_ = closed;
  Rebuild();
}

void SplineContainer::Rebuild() {
  const size_t count = knots_.size();
  path_ = BezierPath(count > 0 ? knots_[0].Position : Vector3{});
  if (count < 2) return;
  // Along the line between the knot's neighbours; an open end has only one.
  const auto smooth = [&](size_t i) {
    // In a closed line of 4 knots, knot 0 has knot 3 before it; in an open one it stands in for
    // its own missing neighbour.
    const size_t before = i > 0 || closed_ ? (i + count - 1) % count : i;
    const size_t after = i + 1 < count || closed_ ? (i + 1) % count : i;
    // Either divisor gives a third of a segment when knots are evenly spaced: at 0, 3 and 6 the
    // middle gets 6 / 6 = 1 and an open end 3 / 3 = 1.
    return (knots_[after].Position - knots_[before].Position) / (before == i || after == i ? 3 : 6);
  };
  for (size_t i = 0; i < (closed_ ? count : count - 1); ++i) {
    const size_t next = (i + 1) % count;
    const SplineKnot &from = knots_[i], &to = knots_[next];
    path_.CurveTo(from.Position + from.TangentOut.value_or(smooth(i)),
                  to.Position + to.TangentIn.value_or(-smooth(next)), to.Position);
  }
}

PathPoint SplineContainer::Evaluate(float fraction) const {
  const auto [position, tangent] = path_.Evaluate(Mathf::Clamp01(fraction));
  return {GetTransform().TransformPoint(position), GetTransform().TransformVector(tangent).Normalized()};
}

}  // namespace Engine
