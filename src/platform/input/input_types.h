// Describes this library's classes to scripts.
#pragma once

namespace Engine {

class TypeRegistry;

void RegisterInputTypes(TypeRegistry& types);

}  // namespace Engine
