// The graphics processor that draws.
#pragma once

#include <string>
#include <string_view>

namespace Engine {

class GraphicsDevice {
 public:
  // As its driver gives them; empty until something has been drawn or a window has been opened.
  static std::string Name();
  static std::string Vendor();
  // Such as "OpenGL ES 3.2", with the driver's own words after it.
  static std::string Version();
  // False until then.
  static bool HasExtension(std::string_view name);
};

}  // namespace Engine
