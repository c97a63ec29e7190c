#include "platform/input/display.h"

#include <algorithm>
#include <thread>

#include "platform/base/files.h"
#include "platform/base/log.h"
#include "platform/render/compositor.h"
#include "platform/render/frame_stats.h"
#include "platform/render/gl/gl_frame_timer.h"
#include "platform/render/screen.h"
#include "platform/scene/application.h"
#include "platform/scene/world.h"

namespace Engine {
namespace {

using namespace std::chrono;

uint64_t Ticks(steady_clock::time_point moment) {
  return duration_cast<nanoseconds>(moment.time_since_epoch()).count();
}

}  // namespace

Display::Display(const Options& options) {
  Screen::SetResolution(options.width, options.height);
  if (options.headless) return;
  window_ = std::make_unique<Window>(options.title, options.width, options.height);
  if (GlFrameTimer::IsSupported()) gpu_timer_ = std::make_unique<GlFrameTimer>();
  FrameStats::SetGpuTimerFrequency(gpu_timer_ ? std::nano::den : 0);
}

Display::~Display() = default;

void Display::RunFrame() {
  const Moment start = steady_clock::now();
  if (window_) events_.Pump(*window_);
  World::RunFrame();
  const bool shown =
      window_ && !window_->IsMinimized() && !Application::IsPaused() && OnDemandRendering::WillCurrentFrameRender();
  if (shown) Draw();

  const Moment drawn = steady_clock::now();
  if (shown) window_->Present();
  FrameStats::Record(FrameTiming{duration<double, std::milli>(drawn - start).count(),
                                 gpu_timer_ ? gpu_timer_->Milliseconds() : 0, Ticks(drawn),
                                 Ticks(steady_clock::now())});
  if (window_) Pace(start);
}

void Display::Draw() {
  if (gpu_timer_) gpu_timer_->BeginFrame();
  CatchAndLog([] { Compositor::Get().DrawFrame(nullptr); });
  if (gpu_timer_) gpu_timer_->EndFrame();
}

// Presenting usually waits for the display, but not on every driver, and not for a hidden window or a skipped frame.
// The limit then lies a little above the display's rate, so that it never makes a frame miss a refresh.
void Display::Pace(Moment frame_start) {
  const int32_t target = Application::TargetFrameRate();
  const duration<double> length(target > 0 ? 1.0 / target : 0.95 / window_->RefreshRate());
  const auto period = duration_cast<steady_clock::duration>(length);
  // Small delays are made up for; after a long one the count starts afresh.
  due_ = (frame_start - due_ < period ? due_ : frame_start) + period;
  std::this_thread::sleep_until(due_);
}

void Display::SaveScreenshot(std::string_view path) {
  // Headless, no frame was drawn, and only a drawn text knows how large it is on the screen.
  if (!Window::Current()) Compositor::Get().CaptureScreen();
  Files::Write(path, Compositor::Get().CaptureScreen()->EncodeToPNG(), {.durable = false});
}

}  // namespace Engine
