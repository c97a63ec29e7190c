// Modules: shared libraries beside the program that hold what needs a heavy library, so that only a run which uses it
// pays for loading it. A module knows nothing of the host but one interface header. It stays loaded.
#pragma once

#include <string_view>

namespace Engine {

// Raises an IoError when the module, a library that it needs or the function is missing.
void* FindInModule(std::string_view module, const char* function);

}  // namespace Engine
