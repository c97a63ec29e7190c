// The sample game's levels, built into the program: the services start with them.
#pragma once

#include <span>
#include <string_view>

namespace Servers {

// In the editor's JSON form. The first is level 1.
std::span<const std::string_view> SampleLevels();

}  // namespace Servers
