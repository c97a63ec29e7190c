// Raw bytes. They share the string type so that they pass to Lua, files and sockets without a copy.
#pragma once

#include <string>

namespace Engine {

using Bytes = std::string;

}  // namespace Engine
