// The program's one door to the user: a window that delivers input and shows each frame, or, headless, nothing at all.
//
//   World world;
//   Display display({.title = "Lumo"});
//   while (!Application::QuitRequested()) display.RunFrame();
//   display.SaveScreenshot("last.png");
//
// Headless frames are unpaced and draw nothing; the graphics driver starts only if somebody asks for pixels.
#pragma once

#include <chrono>
#include <cstdint>
#include <memory>
#include <string>
#include <string_view>

#include "platform/input/window_events.h"
#include "platform/render/window.h"

namespace Engine {

class GlFrameTimer;

class Display {
 public:
  struct Options {
    std::string title;
    int32_t width = 1280;
    int32_t height = 720;
    bool headless = false;
  };

  // Needs the World. Raises InvalidOperationError when no window can be opened.
  explicit Display(const Options& options);
  ~Display();

  // Reads the window's events, runs the world's frame, draws it, and waits until the next one is due.
  void RunFrame();
  // A PNG file of the screen as the scene now stands.
  static void SaveScreenshot(std::string_view path);

 private:
  using Moment = std::chrono::steady_clock::time_point;

  void Draw();
  void Pace(Moment frame_start);

  std::unique_ptr<Window> window_;
  std::unique_ptr<GlFrameTimer> gpu_timer_;
  WindowEvents events_;
  Moment due_;
};

}  // namespace Engine
