/*
 * Cuts each added segment into stretches and notes in a table of marks how far along the path each
 * one ends. Evaluate looks a distance up in that table and interpolates the parameter within the
 * stretch, which is what makes the speed even. Add keeps the marks rising and end_ at the point
 * where the next segment starts.
 */
#include "platform/motion/bezier_path.h"

#include <algorithm>

namespace Engine {

Vector3 BezierPath::Segment::DirectionAt(float t) const {
  // Just inside the ends, since a control point may lie on its end and the derivative vanish there.
  const Vector3 slope =
      QuadraticBezier(near_start - start, near_end - near_start, end - near_end, Mathf::Clamp(t, 1e-4f, 1 - 1e-4f));
  const float length = slope.Magnitude();
  return length > 0 ? slope / length : Vector3{};
}

void BezierPath::LineTo(Vector3 end) {
  // Control points at the thirds make the parameter proportional to the distance, so one stretch
  // is exact.
  Add({end_, Vector3::Lerp(end_, end, 1.0f / 3), Vector3::Lerp(end_, end, 2.0f / 3), end}, 1);
}

void BezierPath::CurveTo(Vector3 near_start, Vector3 near_end, Vector3 end) {
  Add({end_, near_start, near_end, end}, 32);
}

void BezierPath::Add(const Segment& segment, int32_t stretches) {
  const float step = 1 / static_cast<float>(stretches);
  for (int32_t i = 0; i < stretches; ++i) {
    const float from = static_cast<float>(i) * step, to = from + step;
    const float distance = Length() + Vector3::Distance(segment.At(from), segment.At(to));
    // A stretch without length gets no mark, so neighbouring marks always differ in distance. The
    // index is that of the segment pushed after the loop.
    if (distance > Length()) marks_.push_back({distance, static_cast<uint32_t>(segments_.size()), from, to});
  }
  segments_.push_back(segment);
  end_ = segment.end;
}

PathPoint BezierPath::Evaluate(float fraction) const {
  if (marks_.empty()) return {end_, {}};
  const float distance = fraction * Length();
  // Leaving the last mark out of the search makes it the answer for a distance beyond the end.
  const auto mark = std::ranges::lower_bound(marks_.begin(), marks_.end() - 1, distance, {}, &Mark::distance);
  const float before = mark == marks_.begin() ? 0 : mark[-1].distance;
  const float t = Mathf::Lerp(mark->from, mark->to, Mathf::InverseLerp(before, mark->distance, distance));
  const Segment& segment = segments_[mark->segment];
  const Vector3 tangent = segment.DirectionAt(t);
  // On a path of length 10, a fraction of 1.2 asks for 12, and the 2 left over go along the
  // tangent.
  return {segment.At(t) + tangent * (distance - Mathf::Clamp(distance, 0, Length())), tangent};
}

}  // namespace Engine
