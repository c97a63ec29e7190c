// Reads what the window system has to say, and passes it on to Input and to the application.
#pragma once

#include <cstdint>
#include <optional>
#include <vector>

#include "platform/base/vector.h"

union SDL_Event;

namespace Engine {

class Window;

class WindowEvents {
 public:
  void Pump(const Window& window);

 private:
  void SetButton(uint8_t button, bool down, Vector2 position);
  void HandleTouch(const Window& window, const SDL_Event& event);

  // The system's ids of the fingers that are down. A finger's number for Input is its place here.
  std::vector<std::optional<int64_t>> fingers_;
  uint32_t held_ = 0;  // The mouse buttons for which Input has had a press and no release, as SDL's bits.
};

}  // namespace Engine
