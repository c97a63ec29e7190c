#include <thread>

#include "bench/bench.h"
#include "platform/base/device.h"
#include "platform/base/errors.h"
#include "platform/base/numbers.h"
#include "platform/base/paths.h"
#include "platform/base/text.h"
#include "tests/support/child_process.h"
#include "tests/support/display/virtual_display.h"
#include "tests/support/temp_dir.h"

namespace {

using namespace Engine;
using Testing::ChildProcess;

// The sample game, but for a start function that only reports the memory in use.
constexpr std::string_view kProbe = R"lua(
  function START_GAME()
    print("peak=" .. io.open("/proc/self/status"):read("a"):match("VmHWM:%s*(%d+)") .. " started")
  end)lua";

std::string Program(std::string_view name) { return Paths::Combine(Device::ExecutableDirectory(), name); }

// The display is black where no window has drawn.
void WaitForPicture(const Testing::VirtualDisplay& display, bool shown) {
  using namespace std::chrono;
  const auto deadline = steady_clock::now() + 60s;
  while ((display.PixelAt(10, 10).g != 0) != shown) {
    if (steady_clock::now() > deadline) throw TimeoutError("The display did not change");
    std::this_thread::sleep_for(1ms);
  }
}

double TimeUntilDrawn(const Testing::VirtualDisplay& display, std::vector<std::string> command) {
  WaitForPicture(display, false);
  std::optional<ChildProcess> child;
  return Bench::Seconds([&] {
    child.emplace(std::move(command));
    WaitForPicture(display, true);
  });
}

}  // namespace

LUMO_BENCH(startup, bench) {
  const Testing::TempDir folder;
  folder.Write("home/assets/Bootstrap/main.lua", kProbe);
  ChildProcess servers({Program("lumo-servers"), "--data", folder.Path("servers")});
  servers.WaitForOutput("ready");

  int64_t peak_kilobytes = 0;
  const auto time_until = [&](std::vector<std::string> command, std::string_view line) {
    std::optional<ChildProcess> child;
    const double seconds = Bench::Seconds([&] { child.emplace(std::move(command)).WaitForOutput(line); });
    const std::string_view report = Text::SplitOnce(child->Output(), "peak=").second;
    peak_kilobytes = TryParse<int64_t>(Text::SplitOnce(report, " ").first).value_or(peak_kilobytes);
    return seconds;
  };
  const auto game = [&] {
    return time_until({Program("lumo"), "--headless", "--home", folder.Path("home"), "--settings",
                       folder.Path("servers/settings.json")},
                      " started");
  };
  bench.CompareTimes("process start to the start function", 3, game,
                     [&] { return time_until({Program("lumo-floor")}, "started"); });
  bench.Count("MiB of memory by then", 64, peak_kilobytes / 1024);

  const Testing::VirtualDisplay display(1280, 720);
  const auto window = [&] {
    return TimeUntilDrawn(
        display, {Program("lumo"), "--home", folder.Path("home"), "--settings", folder.Path("servers/settings.json")});
  };
  bench.CompareTimes("process start to the first drawn frame", 1.3, window,
                     [&] { return TimeUntilDrawn(display, {Program("lumo-window-floor")}); });
}
