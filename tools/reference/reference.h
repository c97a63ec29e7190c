// The script reference, made from the type descriptions.
#pragma once

#include <map>
#include <string>

namespace Engine {
class TypeRegistry;
}

namespace Reference {

// Markdown pages by file name: one for each namespace, and an index.
std::map<std::string, std::string> WritePages(const Engine::TypeRegistry& types);

}  // namespace Reference
