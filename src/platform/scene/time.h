// The time of frames, in seconds. All of it but RealtimeSinceStartup stands still during a frame.
#pragma once

#include <cstdint>

#include "platform/scene/world.h"

namespace Engine {

// What the frame loop keeps; everyone else uses Time.
struct FrameClock {
  FrameClock();
  void BeginFrame();
  // True for each fixed step that is due in this frame.
  bool NextFixedStep();

  double last_reading;
  double scaled = 0;
  double unscaled = 0;
  double fixed = 0;
  float delta = 0;
  float unscaled_delta = 0;
  float fixed_delta = 0.02f;
  float maximum_delta = 1.0f / 3;
  float scale = 1;
  int32_t frame = 0;
  bool in_fixed_step = false;
};

class Time {
 public:
  // Scaled, and no longer than MaximumDeltaTime. In a fixed step it is that step's length.
  static float DeltaTime() { return State().in_fixed_step ? State().fixed_delta : State().delta; }
  static float UnscaledDeltaTime() { return State().unscaled_delta; }
  // The sums of those two.
  static float Now() { return static_cast<float>(State().scaled); }
  static double NowAsDouble() { return State().scaled; }
  static float UnscaledTime() { return static_cast<float>(State().unscaled); }
  static double UnscaledTimeAsDouble() { return State().unscaled; }
  static float RealtimeSinceStartup();
  // 0 before the first frame.
  static int32_t FrameCount() { return State().frame; }

  static float TimeScale() { return State().scale; }
  // From 0 to 100.
  static void SetTimeScale(float scale);
  static float FixedDeltaTime() { return State().fixed_delta; }
  static void SetFixedDeltaTime(float seconds);
  static float MaximumDeltaTime() { return State().maximum_delta; }
  static void SetMaximumDeltaTime(float seconds);

 private:
  static FrameClock& State() { return World::Get<FrameClock>(); }
};

}  // namespace Engine
