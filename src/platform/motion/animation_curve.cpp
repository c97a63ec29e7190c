/*
 * Keeps keyframes sorted by time and computes the value between two of them as a cubic Bezier.
 * Evaluate finds the two keys around a time and hands them to Interpolate, which turns the time
 * into a curve parameter and then the parameter into a value. SetKeys and AddKey refuse a time
 * that is not finite and keep the order on which the binary searches rest. Reshape overwrites the
 * tangents that face a neighbour, and leaves times, values and weights alone.
 */
#include "platform/motion/animation_curve.h"

#include <algorithm>
#include <cmath>

#include "platform/base/checked.h"
#include "platform/base/mathf.h"
#include "platform/motion/bezier_path.h"

namespace Engine {
namespace {

// With both weights at a third, the time's control points are 0, 1/3, 2/3 and 1, and the cubic
// through them is the parameter itself. Interpolate can then skip the search in ParameterAt.
constexpr float kPlainWeight = 1.0f / 3;

void CheckTime(const Keyframe& key) {
  if (!std::isfinite(key.Time)) throw ArgumentError("A key's time must be finite");
}

float WeightOf(const Keyframe& key, WeightedMode side) {
  if (key.Weighted != side && key.Weighted != WeightedMode::Both) return kPlainWeight;
  return Mathf::Clamp01(side == WeightedMode::In ? key.InWeight : key.OutWeight);
}

// The parameter at which a weighted segment has covered `fraction` of its time. Time never runs back, so halving works.
float ParameterAt(float fraction, float out_weight, float in_weight) {
  // After 24 halvings the interval is 2^-24 wide, about as fine as a float can tell apart near 1.
  float low = 0, high = 1;
  for (int32_t step = 0; step < 24; ++step) {
    const float middle = (low + high) / 2;
    (CubicBezier(0.0f, out_weight, 1 - in_weight, 1.0f, middle) < fraction ? low : high) = middle;
  }
  return (low + high) / 2;
}

float Interpolate(const Keyframe& from, const Keyframe& to, float time) {
  // An infinite tangent must not reach the arithmetic below, where it would give infinity or NaN.
  if (time == from.Time || std::isinf(from.OutTangent) || std::isinf(to.InTangent)) return from.Value;
  const float span = to.Time - from.Time;
  const float out = WeightOf(from, WeightedMode::Out), in = WeightOf(to, WeightedMode::In);
  float t = (time - from.Time) / span;
  if (out != kPlainWeight || in != kPlainWeight) t = ParameterAt(t, out, in);
  // Measured from the first key, so that a flat stretch is exactly flat.
  const float rise = to.Value - from.Value;
  // Each inner control point lies on its key's tangent, at its weight's share of the span. From 0
  // to 10 with flat tangents and plain weights, a quarter of the time gives 1.5625.
  return from.Value + CubicBezier(0.0f, from.OutTangent * span * out, rise - to.InTangent * span * in, rise, t);
}

}  // namespace

AnimationCurve AnimationCurve::Linear(float start_time, float start_value, float end_time, float end_value) {
  AnimationCurve curve = EaseInOut(start_time, start_value, end_time, end_value);
  curve.Reshape(CurveShape::Linear);
  return curve;
}

AnimationCurve AnimationCurve::EaseInOut(float start_time, float start_value, float end_time, float end_value) {
  return AnimationCurve({{start_time, start_value}, {end_time, end_value}});
}

float AnimationCurve::Evaluate(float time) const {
  if (keys_.empty()) return 0;
  // The first key later than the time, so the span in Interpolate is above 0. Of several keys at
  // exactly this time the last one counts.
  const auto next = std::ranges::upper_bound(keys_, time, {}, &Keyframe::Time);
  if (next == keys_.begin()) return next->Value;
  return next == keys_.end() ? keys_.back().Value : Interpolate(next[-1], *next, time);
}

void AnimationCurve::SetKeys(std::vector<Keyframe> keys) {
  // Checked before sorting, because NaN has no place in an order, and before keys_ changes, so
  // that an error leaves the old curve.
  std::ranges::for_each(keys, CheckTime);
  std::ranges::stable_sort(keys, {}, &Keyframe::Time);
  keys_ = std::move(keys);
}

int32_t AnimationCurve::AddKey(const Keyframe& key) {
  CheckTime(key);
  const auto place = std::ranges::lower_bound(keys_, key.Time, {}, &Keyframe::Time);
  if (place != keys_.end() && place->Time == key.Time) return -1;
  const auto index = static_cast<int32_t>(place - keys_.begin());
  keys_.insert(place, key);
  return index;
}

int32_t AnimationCurve::MoveKey(int32_t index, const Keyframe& key) {
  CheckTime(key);
  // The argument may refer to a key in keys_, which RemoveKey shifts or destroys.
  const Keyframe moved = key;
  RemoveKey(index);
  return AddKey(moved);
}

void AnimationCurve::RemoveKey(int32_t index) {
  CheckIndex(index, keys_.size());
  keys_.erase(keys_.begin() + index);
}

void AnimationCurve::Reshape(CurveShape shape) {
  if (shape == CurveShape::AsKeyed) return;
  for (size_t i = 1; i < keys_.size(); ++i) {
    Keyframe &from = keys_[i - 1], &to = keys_[i];
    // Two keys at one time would divide by zero; they make a jump instead.
    const bool holds = shape == CurveShape::Step || to.Time == from.Time;
    from.OutTangent = to.InTangent = holds ? Mathf::kInfinity : (to.Value - from.Value) / (to.Time - from.Time);
  }
}

}  // namespace Engine
