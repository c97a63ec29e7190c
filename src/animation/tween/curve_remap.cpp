/*
 * Resamples a pair of x and y curves so that the motion runs between new end points. KeyTimes
 * gathers the times at which either curve has a key; each path remap supplies a function from time
 * to new point, and Resample writes its value and slope at those times to both curves.
 * RemapOpenPath turns and scales the path as a whole, while RemapJump treats the axes separately.
 * RemapAxis stands apart: it edits the keys of one curve directly and keeps their times.
 */
#include "animation/tween/curve_remap.h"

#include <algorithm>

namespace Match3::Animation {
namespace {

using namespace Engine;
using Mathf::Approximately;

constexpr Vector2 kFallbackDirection{1, 0};

class KeyTimes {
 public:
  explicit KeyTimes(const CurvePair& path) {
    for (const AnimationCurve* curve : {&path.x, &path.y}) {
      for (const Keyframe& key : curve->Keys()) times_.push_back(key.Time);
    }
    std::ranges::sort(times_);
    // Merges times that nearly coincide. Keys at 0 and 1 on x and at 0, 0.5 and 1 on y leave 0,
    // 0.5 and 1.
    times_.erase(std::unique(times_.begin(), times_.end(), Approximately), times_.end());
  }

  const std::vector<float>& All() const { return times_; }
  float Start() const { return At(times_, 0); }
  float End() const { return times_.back(); }
  float Normalize(float time) const {
    return Approximately(Start(), End()) ? 0 : Mathf::InverseLerp(Start(), End(), time);
  }

  template <class PointAt>
  Vector2 Velocity(PointAt point_at, float time) const {
    // A difference over a thousandth of the span each way, one-sided at the ends. For keys from 0
    // to 2 the step is 0.002, so the velocity at 0 comes from the points at 0 and 0.002.
    const float step = std::max((End() - Start()) / 1000, 0.0001f);
    const float before = std::max(Start(), time - step), after = std::min(End(), time + step);
    return Approximately(before, after) ? Vector2{} : (point_at(after) - point_at(before)) / (after - before);
  }

 private:
  std::vector<float> times_;
};

// With the weights of the authored key that is nearest in time.
Keyframe NewKey(const AnimationCurve& authored, float time, float value, float slope) {
  const auto distance = [&](const Keyframe& key) { return Mathf::Abs(key.Time - time); };
  const Keyframe nearest = authored.Keys().empty() ? Keyframe{} : std::ranges::min(authored.Keys(), {}, distance);
  return {time, value, slope, slope, nearest.InWeight, nearest.OutWeight, nearest.Weighted};
}

template <class PointAt, class VelocityAt>
CurvePair Resample(const CurvePair& authored, const KeyTimes& times, PointAt point_at, VelocityAt velocity_at) {
  CurvePair result;
  for (const float time : times.All()) {
    const Vector2 point = point_at(time), velocity = velocity_at(time);
    result.x.AddKey(NewKey(authored.x, time, point.x, velocity.x));
    result.y.AddKey(NewKey(authored.y, time, point.y, velocity.y));
  }
  return result;
}

Vector2 LeftOf(Vector2 direction) { return {-direction.y, direction.x}; }

// Splits a vector into its parts along and across the old chord and rebuilds it on the new axes.
// For an old chord of (2, 0) and a new one of (0, 4), not mirrored, the scale is 2 and (1, 1)
// becomes (-2, 2).
struct RemapContext2D {
  Vector2 RemapVector(Vector2 vector) const {
    return newDir * (Vector2::Dot(vector, oldDir) * distanceScale) +
           newNormal * (Vector2::Dot(vector, oldNormal) * distanceScale);
  }
  Vector2 RemapPoint(Vector2 point) const { return newStart + RemapVector(point - oldStart); }

  Vector2 oldStart, oldDir, oldNormal, newStart, newDir, newNormal;
  float distanceScale;
};

float LandingFraction(const AnimationCurve& height, const KeyTimes& times, JumpLanding landing) {
  if (height.Length() > 0 && landing.key_index >= 0) {
    return times.Normalize(height.Keys()[std::min(landing.key_index, height.Length() - 1)].Time);
  }
  const float fraction = Mathf::Clamp(landing.normalized_time, 0.001f, 0.999f);
  return times.Normalize(Mathf::Lerp(times.Start(), times.End(), fraction));
}

}  // namespace

AnimationCurve RemapAxis(const AnimationCurve& curve, float from, float to) {
  std::vector<Keyframe> keys = curve.Keys();
  if (keys.empty()) return {};
  const float first = keys.front().Value, span = keys.back().Value - first;
  // Values 0, 3 and 2 sent from 10 to 14 give a factor of 2 and become 10, 16 and 14. With equal
  // ends there is no span to divide by, and `to` has no effect.
  const float factor = Approximately(0, span) ? 1 : (to - from) / span;
  for (Keyframe& key : keys) {
    key.Value = from + factor * (key.Value - first);
    // A step stays a step: infinity times a factor of 0 would be no number.
    for (float* tangent : {&key.InTangent, &key.OutTangent}) {
      if (Mathf::Abs(*tangent) != Mathf::kInfinity) *tangent *= factor;
    }
  }
  return AnimationCurve(std::move(keys));
}

std::optional<CurvePair> RemapOpenPath(const CurvePair& path, Vector2 start, Vector2 end, ArcPolicy2D policy) {
  const KeyTimes times(path);
  const Vector2 old_start = path.Evaluate(times.Start()), old_chord = path.Evaluate(times.End()) - old_start;
  const float old_length = old_chord.Magnitude(), length = Vector2::Distance(start, end);
  if (Approximately(0, old_length)) return std::nullopt;

  const Vector2 old_direction = old_chord / old_length;
  // When the new points coincide, the fallback avoids a division by zero; the scale is then about
  // 0 and the path shrinks onto `start`.
  const Vector2 direction = Approximately(0, length) ? kFallbackDirection : (end - start) / length;
  // The left of a leftward direction (-1, 0) is (0, -1), which points down; negating it turns the
  // normal up again.
  const bool mirrored = policy == ArcPolicy2D::PreferWorldUp && direction.x < 0;
  const Vector2 normal = mirrored ? -LeftOf(direction) : LeftOf(direction);
  const RemapContext2D context{old_start, old_direction, LeftOf(old_direction), start,
                               direction, normal,        length / old_length};

  const auto old_point = [&](float time) { return path.Evaluate(time); };
  return Resample(
      path, times, [&](float time) { return context.RemapPoint(old_point(time)); },
      [&](float time) { return context.RemapVector(times.Velocity(old_point, time)); });
}

CurvePair RemapJump(const CurvePair& path, Vector2 start, Vector2 end, std::optional<JumpLanding> landing) {
  const KeyTimes times(path);
  const Vector2 old_start = path.Evaluate(times.Start()), old_end = path.Evaluate(times.End());
  const float lands_at = landing ? LandingFraction(path.y, times, *landing) : 1;

  const auto point_at = [&](float time) {
    const Vector2 old = path.Evaluate(time);
    // Keeps the point's offset from the straight line between the ends, at that fraction of the line.
    const auto rebased = [&](float fraction) {
      // If a level jump is 3 high at half time and now rises from 0 to 4, the line is at 2 there
      // and the new height is 5.
      return Vector2::Lerp(start, end, fraction) + (old - Vector2::Lerp(old_start, old_end, fraction));
    };
    const float fraction = times.Normalize(time);
    // With a landing at 0.8, a fraction of 0.4 is already halfway along the height's line. A
    // landing at 0 uses the end of the line throughout, which avoids dividing by zero.
    const float y = rebased(Approximately(0, lands_at) ? 1 : fraction / lands_at).y;
    // Without horizontal travel there is no span to scale, so x is shifted like the height, but
    // over the full time.
    if (Approximately(old_start.x, old_end.x)) return Vector2{rebased(fraction).x, y};
    const float x_scale = (end.x - start.x) / (old_end.x - old_start.x);
    return Vector2{start.x + (old.x - old_start.x) * x_scale, y};
  };
  return Resample(path, times, point_at, [&](float time) { return times.Velocity(point_at, time); });
}

}  // namespace Match3::Animation
