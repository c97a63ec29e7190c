/*
 * Times whole processes from their launch until a line appears in their output or a picture on a
 * virtual display, against small floor programs timed in the same way. A Player owns a temporary
 * folder and a server process that works in it, and builds the command lines that point the game
 * at both. Each child process is held outside the timed function, so that ending it is not part of
 * the time.
 */
#include <thread>

#include "bench/bench.h"
#include "platform/base/device.h"
#include "platform/base/errors.h"
#include "platform/base/files.h"
#include "platform/base/numbers.h"
#include "platform/base/paths.h"
#include "platform/base/text.h"
#include "tests/support/child_process.h"
#include "tests/support/display/virtual_display.h"
#include "tests/support/temp_dir.h"
#include "tools/pack/pack.h"

namespace {

using namespace Engine;
using Testing::ChildProcess;

// The sample game, but for a start function that only reports the memory in use.
constexpr std::string_view kProbe = R"lua(
  function START_GAME()
    print("peak=" .. io.open("/proc/self/status"):read("a"):match("VmHWM:%s*(%d+)") .. " started")
  end)lua";

// The programs are expected in the same folder as the benchmark itself.
std::string Program(std::string_view name) { return Paths::Combine(Device::ExecutableDirectory(), name); }

// The display is black where no window has drawn.
void WaitForPicture(const Testing::VirtualDisplay& display, bool shown) {
  using namespace std::chrono;
  const auto deadline = steady_clock::now() + 60s;
  // Looks at the green of a single pixel about once a millisecond, which also limits how finely a
  // start can be timed.
  while ((display.PixelAt(10, 10).g != 0) != shown) {
    if (steady_clock::now() > deadline) throw TimeoutError("The display did not change");
    std::this_thread::sleep_for(1ms);
  }
}

// Waits for a black display first: a picture left by the process before would end the timing at
// once.
double TimeUntilDrawn(const Testing::VirtualDisplay& display, std::vector<std::string> command) {
  WaitForPicture(display, false);
  std::optional<ChildProcess> child;
  return Bench::Seconds([&] {
    child.emplace(std::move(command));
    WaitForPicture(display, true);
  });
}

// A home for the sample game, and servers of its own.
class Player {
 public:
  Player() {
    folder_.Write("home/assets/Bootstrap/main.lua", kProbe);
    // The constructor returns only when the servers have reported that they are ready, so no game
    // is started before them.
    servers_.WaitForOutput("ready");
  }

  std::vector<std::string> GameInWindow() const {
    return {Program("lumo"), "--home", folder_.Path("home"), "--settings", folder_.Path("servers/settings.json")};
  }

  std::vector<std::string> Game() const {
    std::vector<std::string> command = GameInWindow();
    command.push_back("--headless");
    return command;
  }

  // Publishes the sample with a changed script and with more pictures, 3 MB to a folder, and lets the game download it.
  void DownloadRevision(int megabytes) const {
    const Testing::TempDir content;
    for (const std::string& file : Files::ListRecursive(LUMO_SOURCE_DIR "/content"))
      content.Write(file, Files::Read(LUMO_SOURCE_DIR "/content/" + file));
    Files::Append(content.Path("lua/Home/home.lua"), "-- Changed by the update.\n");
    // 300 gives 100 files of 3 MB each, and 0 gives none, which leaves the changed script as the
    // whole update. Each file begins with its own number, so no two are alike.
    for (int i = 0; i < megabytes / 3; ++i)
      content.Write(Format("pictures/{0}/picture.png", i), ToText(i) + Bytes(3'000'000, 'x'));
    Pack::PackContent({content.Path(), folder_.Path("servers/cdn/ovk/android_0.1"), "105"});
    // This run does the downloading, so that the timed starts later need not. The process is a
    // temporary and is gone before the function returns.
    if (!ChildProcess(Game()).WaitForOutput("StartUpdate end ok=True")) throw IoError("the update was not downloaded");
  }

  double SecondsToStart() const {
    std::optional<ChildProcess> child;
    return Bench::Seconds([&] {
      if (!child.emplace(Game()).WaitForOutput(" started")) throw IoError("the game did not start");
    });
  }

 private:
  // Must stay above servers_, whose initialiser uses its path. Destruction goes the other way, so
  // the server process goes before its folder.
  Testing::TempDir folder_;
  ChildProcess servers_{{Program("lumo-servers"), "--data", folder_.Path("servers")}};
};

}  // namespace

LUMO_BENCH(startup, bench) {
  const Player player;
  int64_t peak_kilobytes = 0;
  const auto time_until = [&](std::vector<std::string> command, std::string_view line) {
    std::optional<ChildProcess> child;
    const double seconds = Bench::Seconds([&] { child.emplace(std::move(command)).WaitForOutput(line); });
    const std::string_view report = Text::SplitOnce(child->Output(), "peak=").second;
    // The probe prints a line such as "peak=51200 started", from which this takes 51200. When no
    // number can be parsed, the earlier reading stays.
    peak_kilobytes = TryParse<int64_t>(Text::SplitOnce(report, " ").first).value_or(peak_kilobytes);
    return seconds;
  };
  const auto game = [&] { return time_until(player.Game(), " started"); };
  bench.CompareTimes("process start to the start function", 3, game,
                     [&] { return time_until({Program("lumo-floor")}, "started"); });
  // Must follow the comparison, whose runs fill in the peak. The division drops the remainder, so
  // 66,000 kB count as 64.
  bench.Count("MiB of memory by then", 64, peak_kilobytes / 1024);

  const Testing::VirtualDisplay display(1280, 720);
  const auto window = [&] { return TimeUntilDrawn(display, player.GameInWindow()); };
  bench.CompareTimes("process start to the first drawn frame", 1.3, window,
                     [&] { return TimeUntilDrawn(display, {Program("lumo-window-floor")}); });
}

LUMO_BENCH(startup_cache, bench) {
  // Each has its own home and its own servers, so the update of one does not reach the other.
  const Player large, small;
  large.DownloadRevision(300);
  // Takes the update too, without pictures, so that the pictures are the only difference between
  // the two.
  small.DownloadRevision(0);
  bench.CompareTimes(
      "start with 300 MB of downloaded pictures, against none", 1.5, [&] { return large.SecondsToStart(); },
      [&] { return small.SecondsToStart(); });
}
