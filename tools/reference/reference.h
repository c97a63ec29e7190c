// The script reference, made from the type descriptions and the declarations of what they describe.
#pragma once

#include <map>
#include <span>
#include <string>

#include "tools/reference/declarations.h"

namespace Engine {
class TypeRegistry;
}

namespace Reference {

// Markdown pages by file name: one for each namespace, one for the configuration tables, and an index. Raises an
// InvalidOperationError that lists the members which cannot be written whole, as for want of a name.
std::map<std::string, std::string> WritePages(const Engine::TypeRegistry& types,
                                              std::span<const Declaration> declarations);

}  // namespace Reference
