#include "app/program.h"

#include <atomic>
#include <csignal>

#include <malloc.h>
#include <unistd.h>

#include "app/registration.h"
#include "app/startup_hooks.h"
#include "assets/asset_api.h"
#include "platform/base/deployment.h"
#include "platform/base/device.h"
#include "platform/base/files.h"
#include "platform/input/display.h"
#include "platform/net/web_client.h"
#include "platform/packages/bundle_source.h"
#include "platform/reflect/type_registry.h"
#include "platform/scene/application.h"
#include "platform/scene/world.h"
#include "platform/vendor/audio/sound_output.h"

namespace Match3 {
namespace {

using namespace Engine;

// A signal may interrupt any thread.
std::atomic<bool> interrupted = false;
// A script that never returns must not keep an interrupted program alive. At first this is for the frame under way,
// which is the last.
std::atomic<unsigned> seconds_left_then = 5;

void ApplySettings(const ProgramOptions& options) {
  if (!options.home.empty()) Device::Settings().home_directory = options.home;
  if (!options.content.empty()) Device::Settings().content_directory = options.content;
  if (!options.settings.empty()) Deployment::Load(options.settings);
  Files::CreateDirectories(Device::HomeDirectory());
}

void Interrupt(int /*signal*/) {
  if (!interrupted.exchange(true)) alarm(seconds_left_then);
}

void HandleSignals() {
  for (const int signal : {SIGINT, SIGTERM, SIGHUP}) {
    const auto former = std::signal(signal, Interrupt);
    // "nohup" keeps a program running after its terminal has closed.
    if (signal == SIGHUP && former == SIG_IGN) std::signal(signal, SIG_IGN);
  }
  // Writing to a pipe that nobody reads, or past the limit of a file's size, is then an ordinary failure. SIG_IGN would
  // be inherited by child processes.
  for (const int signal : {SIGPIPE, SIGXFSZ}) std::signal(signal, [](int) {});
}

void RunFrames(Display& display, const ProgramOptions& options) {
  HandleSignals();
  for (int64_t frame = 0; frame != options.frames && !Application::QuitRequested() && !interrupted; ++frame) {
    display.RunFrame();
    // An unpaced frame takes microseconds, so thousands would otherwise be spent on waiting for one reply.
    if (options.headless) WebClient::OfWorld()->WaitForTraffic(1.0 / 60);
  }
  // The rest of the exit runs scripts too, but also waits for the disk and for other threads.
  seconds_left_then = 30;
  if (interrupted) alarm(seconds_left_then);
}

// Decoding a picture makes and frees several buffers of some megabytes. Left to itself the allocator asks the system
// for each one anew, and every page of it then costs a fault.
void KeepFreedMemory() {
  constexpr int kMiB = 1 << 20;
  mallopt(M_MMAP_THRESHOLD, 16 * kMiB);
  mallopt(M_TRIM_THRESHOLD, 32 * kMiB);
  mallopt(M_TOP_PAD, kMiB);
}

}  // namespace

int32_t RunProgram(const ProgramOptions& options) {
  KeepFreedMemory();
  ApplySettings(options);
  Types().Include(RegisterAllTypes);

  const World world;
  Resources::Library().Mount(BundleSource::BuiltIn(std::string(Assets::AssetApi::K_PACKAGE_NAME)));
  Display display(
      {.title = Application::Name(), .width = options.width, .height = options.height, .headless = options.headless});
  if (options.headless) SoundOutput::Shared().SetDevice(nullptr);
  StartupHooks::Install();
  Application::Start(options.scene);
  RunFrames(display, options);
  if (!options.screenshot.empty()) Display::SaveScreenshot(options.screenshot);
  Application::AnnounceQuit();
  return Application::ExitCode();
}

}  // namespace Match3
