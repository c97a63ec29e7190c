/*
 * Reads the real clock once per frame, derives the scaled and unscaled times from that, and hands
 * out fixed steps until they catch up with scaled time.
 */
#include "platform/scene/time.h"

#include <algorithm>

#include "platform/base/clock.h"
#include "platform/base/errors.h"
#include "platform/base/format.h"

namespace Engine {
namespace {

float Within(float value, float min, float max, std::string_view what) {
  // NaN fails this test too, and so throws.
  if (value >= min && value <= max) return value;
  throw OutOfRangeError(Format("{0} must be from {1} to {2}, not {3}", what, min, max, value));
}

}  // namespace

FrameClock::FrameClock() : last_reading(Clock::RealSeconds()) {}

void FrameClock::BeginFrame() {
  const double reading = Clock::RealSeconds();
  unscaled_delta = static_cast<float>(std::max(reading - last_reading, 0.0));
  last_reading = reading;
  // The cap comes before the scale: with a cap of 1/3 s and a scale of 0.5, a frame of 2 s adds
  // 1/6 s here but 2 s to `unscaled`.
  delta = std::min(unscaled_delta, maximum_delta) * scale;
  unscaled += unscaled_delta;
  scaled += delta;
  ++frame;
}

bool FrameClock::NextFixedStep() {
  constexpr double kRounding = 1e-6;
  // With steps of 0.02 s, the first 0.05 s of scaled time yields two. The third call returns
  // false, which also turns DeltaTime back to the frame's length, and 0.01 s carries over.
  in_fixed_step = fixed + fixed_delta <= scaled + kRounding;
  if (in_fixed_step) fixed += fixed_delta;
  return in_fixed_step;
}

float Time::RealtimeSinceStartup() { return static_cast<float>(Clock::RealSeconds()); }

void Time::SetTimeScale(float scale) { State().scale = Within(scale, 0, 100, "The time scale"); }

void Time::SetFixedDeltaTime(float seconds) { State().fixed_delta = Within(seconds, 0.0001f, 10, "The fixed step"); }

void Time::SetMaximumDeltaTime(float seconds) {
  State().maximum_delta = Within(seconds, 0.0001f, 86400, "The longest frame");
}

}  // namespace Engine
