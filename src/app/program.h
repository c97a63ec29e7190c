// One run of the host, from its options to its exit code.
#pragma once

#include <cstdint>
#include <optional>
#include <string>

namespace Match3 {

struct ProgramOptions {
  std::string home;      // Empty for the device's default, like `content`.
  std::string settings;  // Empty for none: whatever needs a server then fails by itself.
  std::string content;
  std::string scene = "Main";
  int32_t width = 1280;
  int32_t height = 720;
  bool headless = false;
  std::optional<int64_t> frames;
  std::string screenshot;
};

// What keeps it from starting is raised; later errors are logged and the game goes on.
int32_t RunProgram(const ProgramOptions& options);

}  // namespace Match3
