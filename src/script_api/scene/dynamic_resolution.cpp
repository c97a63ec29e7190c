/*
 * Steers the render scale from frame timings with a small feedback loop. Each Update reads the
 * latest timing, compares the GPU time with the budget of one frame, and either cuts the scale
 * factor or adds points to a counter that allows a raise once it is full. Cuts and raises meet in
 * ChangeScale, which empties the counter, clamps the shared factor and resizes the buffers.
 */
#include "script_api/scene/dynamic_resolution.h"

#include "platform/base/format.h"
#include "platform/render/frame_stats.h"
#include "platform/render/screen.h"
#include "platform/scene/world.h"
#include "platform/ui/text/gui.h"

using namespace Engine;

namespace Match3 {
namespace {

// In points, not frames: at 10 a frame the counter is full after 36 frames, at 3 a frame after
// 120.
constexpr uint32_t ScaleRaiseCounterLimit = 360;
constexpr uint32_t ScaleRaiseCounterSmallIncrement = 3;
constexpr uint32_t ScaleRaiseCounterBigIncrement = 10;
// Fractions of the frame's budget.
constexpr double HeadroomThreshold = 0.06;
constexpr double DeltaThreshold = 0.035;
constexpr float ScaleHeadroomClampMin = 0.1f;
constexpr float ScaleHeadroomClampMax = 0.5f;

constexpr float ScaleIncreaseBasis = 0.035f;
constexpr float ScaleIncreaseSmallFactor = 0.25f;
constexpr float ScaleIncreaseBigFactor = 1;
constexpr float MinScaleFactor = 0.5f;
constexpr float MaxScaleFactor = 1;

struct Control {
  double DesiredFrameTime() const { return 1000 / desired_frame_rate; }

  double desired_frame_rate = 60;
  float scale_factor = 1;  // From 0 to 1, between the least and the greatest scale.
  bool enabled = true;
  bool supported = true;
};

Control& Shared() { return World::Get<Control>(); }

}  // namespace

void DynamicResolution::Enable() {
  if (Shared().supported) Shared().enabled = true;
}

void DynamicResolution::Disable() {
  if (!Shared().supported) return;
  Shared().enabled = false;
  // From here on Update leaves the scale alone, so a lowered one would stay if it were not reset.
  ResetScale();
}

bool DynamicResolution::IsEnabled() { return Shared().enabled; }
bool DynamicResolution::IsSupportedOnPlatform() { return Shared().supported; }
double DynamicResolution::GetTargetFramerate() { return Shared().desired_frame_rate; }

void DynamicResolution::SetTargetFramerate(double target) {
  Shared().desired_frame_rate = target;
  ResetScale();
}

void DynamicResolution::ResetScale() {
  Shared().scale_factor = 1;
  RenderScale::ResizeBuffers(MaxScaleFactor, MaxScaleFactor);
}

void DynamicResolution::GetFrameStats() {
  if (!std::exchange(skipped_first_frame_, true)) return;
  const FrameTiming timing = FrameStats::LatestTiming();
  // A frame that ends before its present call is not completely timed; the earlier figures stay in
  // use.
  if (timing.CpuTimeFrameComplete < timing.CpuTimePresentCalled) return;
  // Zero means that nothing was measured yet; without this test the first delta would be a whole
  // frame time and look like a sudden rise.
  if (gpu_frame_time_ != 0) gpu_time_delta_ = timing.GpuFrameTime - gpu_frame_time_;
  gpu_frame_time_ = timing.GpuFrameTime;
  cpu_frame_time_ = timing.CpuFrameTime;
}

void DynamicResolution::SetNewScale() {
  const float scale = Mathf::Lerp(MinScaleFactor, MaxScaleFactor, Shared().scale_factor);
  RenderScale::ResizeBuffers(scale, scale);
}

void DynamicResolution::Start() {
  if (FrameStats::GpuTimerFrequency() == 0) Shared().enabled = Shared().supported = false;
}

void DynamicResolution::OnDestroy() {
  if (IsEnabled()) ResetScale();
}

void DynamicResolution::Update() {
  if (IsSupportedOnPlatform()) GetFrameStats();
  if (!IsEnabled()) return;

  const double budget = Shared().DesiredFrameTime();
  const double headroom = budget - gpu_frame_time_;
  // The share by which the budget is missed comes off the factor: 20 ms against 16.67 gives -0.2,
  // so a factor of 1 becomes 0.8 and the scale 0.9.
  if (headroom < 0) return ChangeScale(static_cast<float>(headroom / budget));
  // Growing once more by the same delta would miss the budget. From 12 to 15 ms the delta is 3 and
  // the headroom 1.67, so the factor falls by 0.18.
  if (gpu_time_delta_ > headroom) return ChangeScale(static_cast<float>(-gpu_time_delta_ / budget));

  if (gpu_time_delta_ < 0) {
    raise_counter_ += ScaleRaiseCounterBigIncrement;
  } else if (headroom > HeadroomThreshold * budget && gpu_time_delta_ < DeltaThreshold * budget) {
    raise_counter_ += ScaleRaiseCounterSmallIncrement;
  }
  if (raise_counter_ < ScaleRaiseCounterLimit) return;
  // Headroom of 30% lies halfway between the clamps, which gives 0.035 * 0.625, a raise of about
  // 0.022.
  const float room =
      Mathf::InverseLerp(ScaleHeadroomClampMin, ScaleHeadroomClampMax, static_cast<float>(headroom / budget));
  ChangeScale(ScaleIncreaseBasis * Mathf::Lerp(ScaleIncreaseSmallFactor, ScaleIncreaseBigFactor, room));
}

void DynamicResolution::ChangeScale(float by) {
  raise_counter_ = 0;
  Shared().scale_factor = Mathf::Clamp01(Shared().scale_factor + by);
  SetNewScale();
}

void DynamicResolution::LateUpdate() {
  GuiStyle style = GuiStyle::Box();
  style.FontSize = 20;
  style.Alignment = TextAnchor::MiddleLeft;
  const Vector2 scale{RenderScale::WidthScaleFactor(), RenderScale::HeightScaleFactor()};
  const Vector2 size = Screen::Size() * scale;
  Gui::Label(Format("Enabled: {0}\nResolution: {1} x {2}\nScaleFactor: {3:F3}\nGPU: {4:F3} CPU: {5:F3}", IsEnabled(),
                    Mathf::CeilToInt(size.x), Mathf::CeilToInt(size.y), scale.x, gpu_frame_time_, cpu_frame_time_),
             style);
}

}  // namespace Match3
