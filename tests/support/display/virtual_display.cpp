#include "tests/support/display/virtual_display.h"

#include <csignal>
#include <cstdlib>

#include "platform/base/errors.h"
#include "platform/base/format.h"
#include "platform/base/text.h"

namespace Testing {
namespace {

using namespace Engine;

void SetVariable(const char* name, const std::optional<std::string>& value) {
  value ? setenv(name, value->c_str(), 1) : unsetenv(name);
}

}  // namespace

// The server picks a free number and prints it once it is ready; its other output is dropped.
VirtualDisplay::VirtualDisplay(int width, int height)
    : server_({"sh", "-c", Format("exec Xvfb -displayfd 1 -noreset -screen 0 {0}x{1}x24 2>/dev/null", width, height)}) {
  if (!server_.WaitForOutput("\n")) throw IoError("Xvfb did not start");
  const std::pair<const char*, std::optional<std::string>> variables[] = {
      {"DISPLAY", Format(":{0}", Text::Trim(server_.Output()))}, {"WAYLAND_DISPLAY", std::nullopt}};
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

}  // namespace Testing
