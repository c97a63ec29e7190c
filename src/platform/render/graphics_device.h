// The graphics processor that draws.
#pragma once

#include <string>

namespace Engine {

class GraphicsDevice {
 public:
  // As its driver gives them; empty until something has been drawn or a window has been opened.
  static std::string Name();
  static std::string Vendor();
};

}  // namespace Engine
