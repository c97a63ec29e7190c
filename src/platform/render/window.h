// The application's window with its graphics context. There is at most one; while it lives, Screen describes it.
#pragma once

#include <cstdint>
#include <memory>
#include <string>

#include "platform/base/vector_int.h"

struct SDL_Window;

namespace Engine {

class Window {
 public:
  // Null when there is no window.
  static Window* Current();

  Window(const std::string& title, int32_t width, int32_t height);
  Window(const Window&) = delete;
  Window& operator=(const Window&) = delete;
  ~Window();

  // In pixels. On a dense display the window system counts in larger points, from the top.
  Vector2Int Size() const;
  Vector2 PointToScreen(Vector2 point) const;
  Vector2 ScreenToPoint(Vector2 position) const;
  void Resize(int32_t width, int32_t height);
  float Dpi() const;
  // Frames a second.
  int32_t RefreshRate() const;
  bool IsMinimized() const;
  void SetFullScreen(bool full_screen);
  // Shows what was drawn, waiting for the display's refresh where the driver does.
  void Present();

 private:
  float PixelsPerPoint() const;
  void Close();

  SDL_Window* window_ = nullptr;
  void* context_ = nullptr;
};

}  // namespace Engine
