// A cross-compiled test runs under an emulator, where drawing above all is many times slower.
#pragma once

#include <cstdlib>

namespace Testing {

// The emulator's command, its words separated by '|'; null in a native build.
inline const char* Emulator() { return std::getenv("LUMO_EMULATOR"); }

}  // namespace Testing
