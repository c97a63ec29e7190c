// Who may do what with a file.
#pragma once

#include <string_view>

namespace Engine {

// Lets the owner write it. Raises IoError.
void MakeWritable(std::string_view path);

}  // namespace Engine
