/*
 * Turns a resolved path into the sampled middle line of one layer. Build replaces each inner
 * corner that has room with an arc, then cuts the line at the visible station; if that station
 * falls within a corner's reach and the end is round, the line is cut at the arc's start instead
 * and a curve that swings straight takes the arc's place. Samples keep the station of the original
 * path, by which cutting is done, and get their distance along the new line only at the end. Build
 * starts by clearing both lists, so nothing carries over from one layer to the next.
 */
#include "animation/effects/candy_cane/centerline.h"

#include <algorithm>
#include <cmath>

#include "platform/motion/bezier_path.h"

namespace Match3::Effects::CandyCane {
namespace {

using namespace Engine::Mathf;

// Handle length, per unit of radius, with which one cubic Bezier curve comes very close to a
// quarter circle.
constexpr float CubicCircleHandle = 0.5522847771644592f;
// In half widths. A quarter turn needs about 1.41, and the limit is reached at a turn of 120
// degrees.
constexpr float MaxInnerMiterRatio = 2;
// Of either segment, so that the arcs at its two ends never meet.
constexpr float kLargestArcShare = 0.45f;

float AngleOf(Vector3 v) { return std::atan2(v.y, v.x); }

// Where the two straight inner edges would meet, or a point on the way there for a hairpin.
Vector3 CalculateInnerMiterPoint(Vector3 corner, Vector3 in, Vector3 out, float sign, float half_width) {
  const Vector3 inward = Left2D(in) * sign, bisector = inward + Left2D(out) * sign;
  // The two inward normals cancel out when the path turns right back, which leaves no bisector to
  // follow.
  if (bisector.SqrMagnitude() <= 1e-7f) return corner + inward * half_width;
  const Vector3 direction = Normalize2D(bisector);
  return corner + direction * Min(half_width / Max(Vector3::Dot(inward, direction), kTolerance),
                                  MaxInnerMiterRatio * half_width);
}

// Nothing where the path runs straight on or turns back, or where there is no room.
std::optional<CornerArcInfo> ArcAt(const CandyCaneShape& shape, const ResolvedPath& path, size_t index,
                                   float layer_width) {
  const Vector3 before = path.points[index - 1], corner = path.points[index], after = path.points[index + 1];
  const Vector3 in = Normalize2D(corner - before), out = Normalize2D(after - corner);
  const float radius = shape.cornerRadiusMultiplier * layer_width;
  const float cross = Vector2::Cross(in.XY(), out.XY()), dot = Vector3::Dot(in, out);
  if (radius <= kTolerance || Abs(cross) <= kTolerance || dot > 0.999f) return std::nullopt;

  // The tangent of half the angle between the two segments: 1 for a quarter turn. The clamp keeps
  // it above zero and finite, as the radius is divided by it next.
  const float slope = std::tan(std::acos(Clamp(-dot, -0.9999f, 0.9999f)) / 2);
  const float out_length = Distance2D(corner, after);
  // For a quarter turn with radius 0.4 and segments of 1.42 this is 0.4, well under the limit of
  // 0.639. When the limit applies, the arc gets a smaller radius, slope * tangent.
  const float tangent = Min(radius / slope, kLargestArcShare * Min(Distance2D(before, corner), out_length));
  if (!(tangent > kTolerance)) return std::nullopt;

  CornerArcInfo arc{.corner = corner, .inDir = in, .tangentLength = tangent, .cornerStation = path.stations[index]};
  arc.sign = Sign(cross);
  arc.arcStart = corner - in * tangent;
  arc.center = arc.arcStart + Left2D(in) * (arc.sign * slope * tangent);
  arc.startAngle = AngleOf(arc.arcStart - arc.center);
  arc.sweep = AngleOf(corner + out * tangent - arc.center) - arc.startAngle;
  // The difference of two angles can jump by a full turn. A left turn from 180 to -90 degrees
  // gives -270, which becomes 90.
  if (arc.sweep * arc.sign < 0) arc.sweep += 2 * kPi * arc.sign;
  const float straighten = shape.tailCornerStraightenDistance;
  arc.effectiveMorphDistance = straighten > kTolerance ? Min(tangent, straighten) : tangent;
  arc.innerMiterPoint = CalculateInnerMiterPoint(corner, in, out, arc.sign, layer_width / 2);
  return arc;
}

}  // namespace

Vector3 CornerArcInfo::PointAt(float t) const {
  return center + Vector3{std::cos(AngleAt(t)), std::sin(AngleAt(t))} * Distance2D(arcStart, center);
}

Vector3 CornerArcInfo::TangentAt(float t) const {
  // The sign makes the tangent point along the path on right turns too, where the angle falls.
  return Vector3{-std::sin(AngleAt(t)), std::cos(AngleAt(t))} * Sign(sweep);
}

void Centerline::Build(const CandyCaneShape& shape, const ResolvedPath& path, float layer_width, float visible) {
  samples_.clear();
  corners_.clear();
  for (size_t i = 0; i < path.points.size(); ++i) {
    const auto arc = i > 0 && i + 1 < path.points.size() ? ArcAt(shape, path, i, layer_width) : std::nullopt;
    arc ? AppendArc(*arc, shape.cornerVertices) : Append(path.points[i], path.stations[i]);
    // Only a round end records corners, so with a flat one the search below finds nothing and the
    // tail is simply cut.
    if (arc && shape.RoundEnd()) corners_.push_back(*arc);
  }

  // At most one corner can match, because arcs never overlap. With a tangent length of 0.4 and a
  // corner at station 2, the reach is from about 1.6 to 2.4.
  const auto straightened = std::ranges::find_if(corners_, [&](const CornerArcInfo& arc) {
    const float past = visible - arc.cornerStation;
    return past > -(arc.tangentLength + kTolerance) && past < arc.effectiveMorphDistance - kTolerance;
  });
  if (straightened == corners_.end()) {
    Trim(visible);
  } else {
    Trim(straightened->StartStation());
    AppendStraightenedTail(shape, *straightened, visible);
    corners_.erase(straightened);
  }
  // Distances are measured afresh because an arc is shorter than the corner it replaces: about
  // 0.63 against 0.8 for a quarter turn of radius 0.4.
  for (size_t i = 1; i < samples_.size(); ++i) {
    samples_[i].distance = samples_[i - 1].distance + Distance2D(samples_[i - 1].point, samples_[i].point);
  }
}

Vector3 Centerline::TangentAt(size_t index) const {
  return Normalize2D(samples_[std::min(index + 1, samples_.size() - 1)].point - samples_[index ? index - 1 : 0].point);
}

void Centerline::Append(Vector3 point, float station) {
  // Dropping points that coincide keeps neighbours apart, so that TangentAt has a direction to
  // work with.
  if (samples_.empty() || Distance2D(samples_.back().point, point) > kTolerance) samples_.push_back({point, station});
}

void Centerline::AppendArc(const CornerArcInfo& arc, int32_t steps_per_quarter) {
  const float quarters = Abs(arc.sweep) / (kPi / 2);
  const int32_t steps = std::max(2, CeilToInt(quarters * Clamp(steps_per_quarter, 1, CandyCaneShape::kMostArcSteps)));
  Append(arc.arcStart, arc.StartStation());
  for (int32_t step = 1; step <= steps; ++step) {
    const float t = static_cast<float>(step) / steps;
    // Stations are spread evenly over the whole corner, not by arc length, so the arc's end agrees
    // with the path's own stations.
    Append(arc.PointAt(t), Lerp(arc.StartStation(), arc.EndStation(), t));
  }
}

void Centerline::Trim(float station) {
  // Past this check the last sample lies beyond the station, which is what stops the search below.
  if (samples_.size() < 2 || !(station < samples_.back().station - kTolerance)) return;
  size_t last = 1;
  while (samples_[last].station < station - kTolerance) ++last;
  samples_.resize(last + 1);
  const Sample before = samples_[last - 1], after = samples_[last];
  if (after.station <= station + kTolerance) return;
  const float t = InverseLerp(before.station, after.station, station);
  samples_[last] = {Vector3::Lerp(before.point, after.point, t), station};
}

void Centerline::AppendStraightenedTail(const CandyCaneShape& shape, const CornerArcInfo& arc, float visible) {
  const float past = visible - arc.cornerStation, morph = arc.effectiveMorphDistance;
  // Where the tail would rest if the corner's cell were the last.
  const float rest = Clamp(shape.CalculateTailCenterOffset(), -Max(arc.tangentLength - kTolerance, 0), morph);
  // Up to the corner the tail is a straight line. A resting place short of the corner holds it
  // back: with rest at -0.19, a past of -0.1 gives -0.19, while -0.3 stays -0.3.
  if (past <= kTolerance) return Append(arc.corner + arc.inDir * (rest < 0 ? Min(past, rest) : past), visible);

  const float on_arc = InverseLerp(arc.StartStation(), arc.EndStation(), visible);
  // 1 at the corner and 0 where the straightening ends; halfway, with morph 0.4 and past 0.2, it
  // is 0.5.
  const float straightness = SmoothStep(0, 1, (morph - past) / morph);
  const Vector3 heading = Normalize2D(Vector3::Lerp(arc.TangentAt(on_arc), arc.inDir, straightness));
  const Vector3 end = Vector3::Lerp(arc.PointAt(on_arc), arc.corner + arc.inDir * rest, straightness);
  const float handle = Max(CubicCircleHandle * Min(arc.tangentLength, Distance2D(arc.arcStart, end)), kTolerance);
  const int32_t steps = Clamp(shape.cornerVertices, 4, CandyCaneShape::kMostArcSteps);
  // Step 0 repeats the arc's start, where Build has just cut the line, and Append drops it.
  for (int32_t step = 0; step <= steps; ++step) {
    const float t = static_cast<float>(step) / steps;
    Append(Engine::CubicBezier(arc.arcStart, arc.arcStart + arc.inDir * handle, end - heading * handle, end, t),
           Lerp(arc.StartStation(), visible, t));
  }
}

}  // namespace Match3::Effects::CandyCane
