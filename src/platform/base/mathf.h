// Scalar helpers on 32-bit floats. Angles are in degrees unless a name says otherwise.
#pragma once

#include <cstdint>
#include <limits>
#include <type_traits>

namespace Engine::Mathf {

inline constexpr float kPi = 3.14159265358979f;
inline constexpr float kDeg2Rad = kPi / 180;
inline constexpr float kRad2Deg = 180 / kPi;
inline constexpr float kInfinity = std::numeric_limits<float>::infinity();
inline constexpr float kEpsilon = std::numeric_limits<float>::denorm_min();

constexpr float Abs(float value) { return __builtin_fabsf(value); }
inline float Sqrt(float value) { return __builtin_sqrtf(value); }
constexpr float Min(float a, float b) { return a < b ? a : b; }
constexpr float Max(float a, float b) { return a > b ? a : b; }
// 1 for zero.
constexpr float Sign(float value) { return value >= 0 ? 1.0f : -1.0f; }

// Unlike std::clamp this is defined when the limits cross: the lower one is tried first.
template <class T>
constexpr T Clamp(T value, std::type_identity_t<T> min, std::type_identity_t<T> max) {
  if (value < min) return min;
  return value > max ? max : value;
}
constexpr float Clamp01(float value) { return Clamp(value, 0, 1); }

constexpr float LerpUnclamped(float a, float b, float t) { return a + (b - a) * t; }
constexpr float Lerp(float a, float b, float t) { return LerpUnclamped(a, b, Clamp01(t)); }
constexpr float InverseLerp(float a, float b, float value) { return a != b ? Clamp01((value - a) / (b - a)) : 0; }
constexpr float MoveTowards(float current, float target, float max_step) {
  return Abs(target - current) <= max_step ? target : current + Sign(target - current) * max_step;
}
constexpr float SmoothStep(float from, float to, float t) {
  t = Clamp01(t);
  return LerpUnclamped(from, to, t * t * (3 - 2 * t));
}
// Equal to within a millionth of the larger.
constexpr bool Approximately(float a, float b) { return Abs(b - a) < Max(1e-6f * Max(Abs(a), Abs(b)), kEpsilon * 8); }

// Halves go to the even neighbour. The integer forms stop at the type's limits and give 0 for NaN.
float Round(float value);
int32_t RoundToInt(float value);
int32_t FloorToInt(float value);
int32_t CeilToInt(float value);

// Wraps into 0 to `length`.
float Repeat(float value, float length);
float PingPong(float value, float length);
// The shorter turn from one angle to another, in -180 to 180.
float DeltaAngle(float from, float to);
float LerpAngle(float a, float b, float t);
// One step of a critically damped spring that reaches `target` in about `smooth_time` and never overshoots it.
float SmoothDamp(float current, float target, float& velocity, float smooth_time, float max_speed, float delta_time);

}  // namespace Engine::Mathf
