// A debugging overlay of frame rate, memory and draw calls, in the screen's top left corner. The host never starts it:
// whoever wants it calls Launch and then Toggle. The figures are those of the last frame in which it was on.
#pragma once

#include <deque>

#include "core/kit/registry/service_interfaces.h"
#include "platform/scene/component.h"

namespace LumoKit {

class ProfilingService final : public Engine::Component, public IProfilingService {
 public:
  // Makes and registers the service, switched off, unless there is one.
  static void Launch();

  // Milliseconds from one frame to the next, with the wait for the display, averaged over the last frames.
  double FrameTime() const override { return frame_time_; }
  double FPS() const override { return fps_; }
  // Megabytes: of the Lua heap, the only collected one, and of the whole process.
  double GCMemory() const override { return gc_memory_; }
  double SystemMemory() const override { return system_memory_; }
  int32_t Batches() const override { return batches_; }
  int32_t SetPassCalls() const override { return set_pass_calls_; }
  std::string StatsText() const override { return stats_text_; }
  bool Toggle() override;

 private:
  void OnDisable() override { frame_times_.clear(); }
  void Update() override;
  void Sample();
  void TrackFpsRange();

  std::deque<double> frame_times_;
  float frame_time_ = 0;
  float fps_ = 0;
  float fps_min_ = 0;
  float fps_max_ = 0;
  double fps_timer_ = 0;
  double gc_memory_ = 0;
  double system_memory_ = 0;
  int32_t batches_ = 0;
  int32_t set_pass_calls_ = 0;
  std::string stats_text_;
};

}  // namespace LumoKit
