// Whether a script compiles, for tools that must know without running it.
#pragma once

#include <string_view>

namespace Engine {

// Compiles it as `require` would. Raises FormatError, with one line such as "line 3: unexpected symbol near '='".
void CheckScriptSyntax(std::string_view source);

}  // namespace Engine
