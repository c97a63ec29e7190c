/*
 * Implements the scalar helpers that call the maths library or build on one another, as PingPong
 * and DeltaAngle do on Repeat.
 */
#include "platform/base/mathf.h"

#include <cmath>

#include "platform/base/numbers.h"

namespace Engine::Mathf {

float Round(float value) { return RoundHalfToEven(value); }
int32_t RoundToInt(float value) { return ToInt(Round(value)); }
int32_t FloorToInt(float value) { return ToInt(std::floor(value)); }
int32_t CeilToInt(float value) { return ToInt(std::ceil(value)); }

// Repeat(-30, 360) is -30 + 360 = 330. The clamp catches a rounding error at either end.
float Repeat(float value, float length) { return Clamp(value - std::floor(value / length) * length, 0, length); }

// PingPong(7, 5) wraps to 7 within 10, and 5 - |7 - 5| is 3.
float PingPong(float value, float length) { return length - Abs(Repeat(value, length * 2) - length); }

float DeltaAngle(float from, float to) {
  const float turn = Repeat(to - from, 360);
  return turn > 180 ? turn - 360 : turn;
}

float LerpAngle(float a, float b, float t) { return a + DeltaAngle(a, b) * Clamp01(t); }

float SmoothDamp(float current, float target, float& velocity, float smooth_time, float max_speed, float delta_time) {
  smooth_time = Max(smooth_time, 1e-4f);
  const float frequency = 2 / smooth_time;
  const float decay = std::exp(-frequency * delta_time);
  // Capping the distance caps the speed; the spring then heads for current - offset, which is
  // nearer than a far target.
  const float offset = Clamp(current - target, -max_speed * smooth_time, max_speed * smooth_time);
  const float drift = (velocity + frequency * offset) * delta_time;
  const float next = current - offset + (offset + drift) * decay;
  velocity = (velocity - frequency * drift) * decay;
  // A step past the target lands on it and stops.
  if ((target > current) != (next > target)) return next;
  velocity = 0;
  return target;
}

}  // namespace Engine::Mathf
