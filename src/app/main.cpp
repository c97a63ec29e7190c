/*
 * Reads the command line into ProgramOptions and returns the result of RunProgram as the exit
 * code. The options are written straight into the structure while parsing, except the window size,
 * which stays text until ReadSize has split and checked it. An error on the way ends with one line
 * on standard error and exit code 2.
 */
#include <iostream>

#include <CLI/CLI.hpp>

#include "app/program.h"
#include "platform/base/errors.h"
#include "platform/base/numbers.h"
#include "platform/base/text.h"

namespace {

using namespace Engine;

// A part that is not a number becomes 0 and so fails the range check: "axb" gives 0 and 0,
// "1280x9000" fails because 9000 is above 8192.
void ReadSize(const std::string& text, Match3::ProgramOptions& options) {
  constexpr int32_t kLargest = 8192;
  const auto [width, height] = Text::SplitOnce(text, "x");
  options.width = TryParse<int32_t>(width).value_or(0);
  options.height = TryParse<int32_t>(height).value_or(0);
  if (std::min(options.width, options.height) < 1 || std::max(options.width, options.height) > kLargest) {
    throw ArgumentError(Format("--size: '{0}' is not WIDTHxHEIGHT, each from 1 to {1}", text, kLargest));
  }
}

}  // namespace

int main(int argc, char** argv) {
  CLI::App app("Runs the game.");
  Match3::ProgramOptions options;
  std::string size = "1280x720";
  app.add_option("--home", options.home, "The writable directory (default: lumo in the user's data folder)");
  app.add_option("--settings", options.settings,
                 "The deployment settings: hosts and secrets, as lumo-servers writes them");
  app.add_option("--content", options.content,
                 "Packed content: the folder that holds packages/Default (default: the sample)");
  app.add_option("--scene", options.scene, "The first scene")->capture_default_str();
  app.add_option("--size", size, "The size of the window")->capture_default_str();
  app.add_flag("--headless", options.headless, "Use no display or sound device, and do not pace the frames");
  // RunFrames counts up from 0 until it meets this number, so a negative one would never be met.
  app.add_option("--frames", options.frames, "Quit after this many frames")->check(CLI::Range(int64_t{0}, INT64_MAX));
  app.add_option("--screenshot", options.screenshot, "Save the last frame as this PNG file");
  try {
    app.parse(argc, argv);
    ReadSize(size, options);
    return Match3::RunProgram(options);
  } catch (const CLI::Success& help) {
    // Asking for help also leaves parse as an exception, so it has to be caught ahead of the
    // general handler, which would report it as an error.
    return app.exit(help);
  } catch (...) {
    std::cerr << "lumo: " << ErrorMessage(std::current_exception()) << '\n';
    return 2;
  }
}
