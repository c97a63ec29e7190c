/*
 * Samples frame time, memory and draw counts on each update, folds them into a text and draws it
 * as a label. Update runs Sample before TrackFpsRange, which needs the new frame rate, and formats
 * last so that the text and the getters agree.
 */
#include "core/lua/profiling_service.h"

#include <numeric>

#include "core/kit/registry/service_object.h"
#include "core/lua/lua_plugin.h"
#include "platform/base/device.h"
#include "platform/base/format.h"
#include "platform/render/frame_stats.h"
#include "platform/scene/time.h"
#include "platform/ui/text/gui.h"

using namespace Engine;

namespace LumoKit {
namespace {

// The averaging window in frames; until it fills, the average is over the samples there are.
constexpr size_t kFrameSamples = 15;
constexpr double kFpsWindowSeconds = 10;
constexpr double kMegabyte = 1 << 20;

const GuiStyle kStyle{
    .FontSize = 36, .FontStyle = FontStyle::Bold, .TextColor = {1, 0.1f, 0.1f, 0.6f}, .Background = {0, 0, 0, 0.3f}};

}  // namespace

void ProfilingService::Launch() {
  using Holder = ServiceObject<ProfilingService>;
  if (!Holder::Instance()) Holder::Launch<IProfilingService>("ProfilingService", nullptr)->SetEnabled(false);
}

bool ProfilingService::Toggle() {
  SetEnabled(!Enabled());
  return Enabled();
}

void ProfilingService::Update() {
  Sample();
  TrackFpsRange();
  stats_text_ = Format(
      "FPS : {0:F1} min:{1:F1} max:{2:F1}\nSystem Memory: {3:F1} MB\nGC Memory: {4:F1} MB\nBatches Count: {5}\n"
      "SetPass Calls: {6}\n",
      fps_, fps_min_, fps_max_, system_memory_, gc_memory_, batches_, set_pass_calls_);
  Gui::Label(stats_text_, kStyle);
}

void ProfilingService::Sample() {
  // Dropping the oldest sample first keeps the window from growing past its limit.
  if (frame_times_.size() == kFrameSamples) frame_times_.pop_front();
  frame_times_.push_back(1000.0 * Time::UnscaledDeltaTime());
  const double total = std::accumulate(frame_times_.begin(), frame_times_.end(), 0.0);
  frame_time_ = static_cast<float>(total / static_cast<double>(frame_times_.size()));
  // The rate comes from the mean time, not from a mean of rates: frames of 10 and 30 ms average 20
  // ms, so 50 FPS. The small addend avoids a division by zero.
  fps_ = 1000 / (frame_time_ + 0.000001f);

  const auto lua = LuaModule::LuaPlugin::LuaEnv();
  gc_memory_ = lua ? static_cast<double>(lua->MemoryBytes()) / kMegabyte : 0;
  system_memory_ = static_cast<double>(Device::ProcessMemoryBytes()) / kMegabyte;
  batches_ = FrameStats::Counts().Batches;
  set_pass_calls_ = FrameStats::Counts().SetPassCalls;
}

void ProfilingService::TrackFpsRange() {
  fps_timer_ += Time::UnscaledDeltaTime();
  // The range restarts from the current rate, so an old spike does not stay in it for good.
  if (fps_timer_ > kFpsWindowSeconds) {
    fps_timer_ = 0;
    fps_min_ = fps_max_ = fps_;
  }
  fps_min_ = std::min(fps_min_, fps_);
  fps_max_ = std::max(fps_max_, fps_);
}

}  // namespace LumoKit
