/*
 * Keeps the three figures in one record fetched through World::Get. The setters overwrite their
 * own part and the getters copy theirs out, so recording the counts leaves the timing and the
 * timer frequency as they were.
 */
#include "platform/render/frame_stats.h"

#include "platform/scene/world.h"

namespace Engine {
namespace {

struct LastFrame {
  DrawCounts counts;
  FrameTiming timing;
  uint64_t gpu_timer_frequency = 0;
};

}  // namespace

DrawCounts FrameStats::Counts() { return World::Get<LastFrame>().counts; }
FrameTiming FrameStats::LatestTiming() { return World::Get<LastFrame>().timing; }
uint64_t FrameStats::GpuTimerFrequency() { return World::Get<LastFrame>().gpu_timer_frequency; }

void FrameStats::Record(DrawCounts counts) { World::Get<LastFrame>().counts = counts; }
void FrameStats::Record(FrameTiming timing) { World::Get<LastFrame>().timing = timing; }
void FrameStats::SetGpuTimerFrequency(uint64_t frequency) { World::Get<LastFrame>().gpu_timer_frequency = frequency; }

}  // namespace Engine
