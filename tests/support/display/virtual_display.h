// An X server of the test's own. While it lives, this process and its children open their windows there. A window as
// large as the display fills it, so that the pointer's coordinates are the window's, from the top left.
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "platform/base/color.h"
#include "tests/support/child_process.h"
#include "tests/support/temp_dir.h"

namespace Testing {

class VirtualDisplay {
 public:
  VirtualDisplay(int width, int height);
  ~VirtualDisplay();

  // Runs xdotool with these arguments, such as {"mousemove", "10", "20", "click", "1"}.
  void Do(std::vector<std::string> arguments) const;
  // What the display really shows there.
  Engine::Color32 PixelAt(int x, int y) const;

 private:
  TempDir folder_;
  ChildProcess server_;
  std::vector<std::pair<const char*, std::optional<std::string>>> former_;
};

}  // namespace Testing
