// What the last frame cost.
#pragma once

#include <cstdint>

namespace Engine {

struct DrawCounts {
  // Draw calls.
  int32_t Batches = 0;
  // Changes of material.
  int32_t SetPassCalls = 0;
  int32_t Triangles = 0;
};

struct FrameTiming {
  // Milliseconds of the main thread's work, without the wait for the display.
  double CpuFrameTime = 0;
  // Milliseconds; it lags a few frames behind.
  double GpuFrameTime = 0;
  // Nanoseconds of a steady clock.
  uint64_t CpuTimePresentCalled = 0;
  uint64_t CpuTimeFrameComplete = 0;
};

class FrameStats {
 public:
  // Of the last frame that was drawn.
  static DrawCounts Counts();
  static FrameTiming LatestTiming();
  // Ticks a second; 0 when the graphics processor cannot be timed, as without a window.
  static uint64_t GpuTimerFrequency();

  // For whoever runs the frames.
  static void Record(DrawCounts counts);
  static void Record(FrameTiming timing);
  static void SetGpuTimerFrequency(uint64_t frequency);
};

}  // namespace Engine
