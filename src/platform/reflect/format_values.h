// Composite formats (base/format.h) whose arguments are known only at run time, such as a script's.
#pragma once

#include <string>
#include <string_view>

#include "platform/reflect/arguments.h"

namespace Engine {

std::string FormatValues(std::string_view composite, Arguments arguments);

}  // namespace Engine
