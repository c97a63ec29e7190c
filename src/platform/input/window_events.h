// Reads what the window system has to say, and passes it on to Input and to the application.
#pragma once

#include <cstdint>
#include <optional>
#include <vector>

union SDL_Event;

namespace Engine {

class Window;

class WindowEvents {
 public:
  void Pump(const Window& window);

 private:
  void HandleTouch(const Window& window, const SDL_Event& event);

  // The system's ids of the fingers that are down. A finger's number for Input is its place here.
  std::vector<std::optional<int64_t>> fingers_;
};

}  // namespace Engine
