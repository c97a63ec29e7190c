#include "tests/support/display/virtual_display.h"

#include <csignal>
#include <cstdlib>

#include "platform/base/errors.h"
#include "platform/base/format.h"
#include "platform/base/text.h"

namespace Testing {
namespace {

using namespace Engine;

// SDL leaves its connection to the desktop's message bus open for good.
constexpr char kKnownLeaks[] = "leak:libdbus-1.so\n";

void SetVariable(const char* name, const std::optional<std::string>& value) {
  value ? setenv(name, value->c_str(), 1) : unsetenv(name);
}

}  // namespace

extern "C" const char* __lsan_default_suppressions() { return kKnownLeaks; }

// The server picks a free number and prints it once it is ready; its other output is dropped.
VirtualDisplay::VirtualDisplay(int width, int height)
    : server_({"sh", "-c", "exec Xvfb -displayfd 1 -noreset -fbdir \"$0\" -screen 0 $1 2>/dev/null", folder_.Path(),
               Format("{0}x{1}x24", width, height)}) {
  if (!server_.WaitForOutput("\n")) throw IoError("Xvfb did not start");
  const std::pair<const char*, std::optional<std::string>> variables[] = {
      {"DISPLAY", Format(":{0}", Text::Trim(server_.Output()))},
      {"WAYLAND_DISPLAY", std::nullopt},
      {"LSAN_OPTIONS", "print_suppressions=0:suppressions=" + folder_.Write("leaks", kKnownLeaks)}};
  for (const auto& [name, value] : variables) {
    const char* former = std::getenv(name);
    former_.emplace_back(name, former ? std::optional<std::string>(former) : std::nullopt);
    SetVariable(name, value);
  }
}

VirtualDisplay::~VirtualDisplay() {
  for (const auto& [name, value] : former_) SetVariable(name, value);
  // Asked kindly, it removes its socket.
  server_.Signal(SIGTERM);
  server_.Wait();
}

void VirtualDisplay::Do(std::vector<std::string> arguments) const {
  arguments.insert(arguments.begin(), "xdotool");
  if (const ProcessResult result = RunProcess(arguments); result.exit_code != 0) {
    throw IoError(Format("xdotool failed: {0}", result.output));
  }
}

// The server keeps its screen in an XWD file: a header of big-endian words, a palette, then rows of BGRX pixels.
Color32 VirtualDisplay::PixelAt(int x, int y) const {
  constexpr size_t kHeaderSize = 0, kBytesPerRow = 12, kPaletteEntries = 19, kPaletteEntrySize = 12;
  const std::string file = folder_.Read("Xvfb_screen0");
  const auto byte = [&](size_t at) { return static_cast<uint8_t>(file.at(at)); };
  const auto word = [&](size_t index) {
    size_t value = 0;
    for (size_t i = 0; i < 4; ++i) value = value << 8 | byte(index * 4 + i);
    return value;
  };
  const size_t at = word(kHeaderSize) + word(kPaletteEntries) * kPaletteEntrySize + y * word(kBytesPerRow) + x * 4;
  return {byte(at + 2), byte(at + 1), byte(at), 255};
}

}  // namespace Testing
