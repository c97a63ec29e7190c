/*
 * Walks a polyline and lays rungs across it, pairs of vertices that are each joined by two
 * triangles to the pair before. Build cleans and measures the points, then hands every station to
 * AddCap or AddCorner, which emit their rungs through AddRung. Stations must come in path order,
 * because a rung joins whichever was added last. LeftOf reads forward_, so Build sets that first.
 */
#include "platform/render/ribbon.h"

#include <algorithm>
#include <cmath>

#include "platform/base/quaternion.h"

namespace Engine {
namespace {

constexpr int32_t kMaxRoundingVertices = 90;
// In half widths: a hairpin's point would otherwise be endless.
constexpr float kMaxMitre = 4;

}  // namespace

// A rung is a left and a right vertex, given in half widths from the station, joined to the rung before it.
void Ribbon::AddRung(const Station& at, Vector3 left, Vector3 right) {
  const auto first = static_cast<int32_t>(vertices_.size());
  vertices_.push_back({at.position + left * at.half_width, at.color, {at.u, 1}});
  vertices_.push_back({at.position + right * at.half_width, at.color, {at.u, 0}});
  // The first rung has nothing to join. The second, with first = 2, adds the triangles 0, 2, 1 and
  // 1, 2, 3.
  if (first > 0) triangles_.insert(triangles_.end(), {first - 2, first, first - 1, first - 1, first, first + 1});
}

void Ribbon::AddCap(const Station& at, Vector3 direction, int32_t steps, bool start) {
  const Vector3 left = LeftOf(direction), outward = direction.Normalized() * (start ? -1 : 1);
  for (int32_t i = 0; i <= steps; ++i) {
    // With 2 steps an end cap passes 0, 45 and 90 degrees and a start cap 90, 45 and 0, opening
    // from its tip. With 0 steps the max avoids 0 / 0, and the single rung at angle 0 makes a
    // square end.
    const float angle =
        Mathf::kPi / 2 * static_cast<float>(start ? steps - i : i) / static_cast<float>(std::max(steps, 1));
    const Vector3 ahead = outward * std::sin(angle), aside = left * std::cos(angle);
    AddRung(at, ahead + aside, ahead - aside);
  }
}

// The inner edge meets in one point, so that a translucent band does not overlap itself; the outer edge goes round.
void Ribbon::AddCorner(const Station& at, Vector3 in, Vector3 out, int32_t steps, bool only_leaving) {
  const Vector3 before = LeftOf(in), after = LeftOf(out), between = (before + after).Normalized();
  // A right-angled turn has a dot product of 0.707, which gives a mitre of 1.41 half widths.
  const Vector3 mitre = between / std::max(Vector3::Dot(between, after), 1 / kMaxMitre);
  if (steps == 0) return AddRung(at, mitre, -mitre);
  const float turn = Vector3::SignedAngle(before, after, forward_);
  // One step in a turn of 90 degrees gives rungs at 0, 45 and 90; only_leaving keeps just the
  // last.
  for (int32_t i = only_leaving ? steps + 1 : 0; i <= steps + 1; ++i) {
    const Vector3 left =
        Quaternion::AngleAxis(turn * static_cast<float>(i) / static_cast<float>(steps + 1), forward_) * before;
    turn > 0 ? AddRung(at, mitre, -left) : AddRung(at, left, -mitre);
  }
}

void Ribbon::Build(std::span<const Vector3> points, const RibbonStyle& style, Vector3 forward) {
  forward_ = forward;
  vertices_.clear();
  triangles_.clear();
  path_.clear();
  for (Vector3 point : points) {
    // A repeated point would give a segment without direction, and LeftOf could not find its side.
    if (path_.empty() || !Vector3::Approximately(point, path_.back())) path_.push_back(point);
  }
  // Also keeps length above 0 for the division below.
  if (path_.size() < 2) return;
  const bool closed = style.loop && path_.size() > 2;
  if (closed && !Vector3::Approximately(path_.front(), path_.back())) path_.push_back(path_.front());

  const size_t last = path_.size() - 1;
  float length = 0, travelled = 0;
  for (size_t i = 0; i < last; ++i) length += Vector3::Distance(path_[i], path_[i + 1]);
  for (size_t i = 0; i <= last; ++i) {
    // In a closed path the first and last points coincide, so the neighbours wrap round. In an
    // open one the wrapped value goes unused.
    const Vector3 in = i > 0 ? path_[i] - path_[i - 1] : path_[last] - path_[last - 1];
    const Vector3 out = i < last ? path_[i + 1] - path_[i] : path_[1] - path_[0];
    if (i > 0) travelled += in.Magnitude();
    const float u = travelled / length;
    const Station station{path_[i], Mathf::Lerp(style.start_width, style.end_width, u) / 2,
                          Color32::From(Color::Lerp(style.start_color, style.end_color, u)), u};
    if (closed || (i > 0 && i < last)) {
      // The closing station draws the whole turn at the seam, so the first adds only the edge that
      // leaves it.
      AddCorner(station, in, out, std::clamp(style.corner_vertices, 0, kMaxRoundingVertices), i == 0);
    } else {
      AddCap(station, i == 0 ? out : in, std::clamp(style.cap_vertices, 0, kMaxRoundingVertices), i == 0);
    }
  }
}

}  // namespace Engine
