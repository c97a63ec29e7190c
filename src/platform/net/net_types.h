#pragma once

namespace Engine {

class TypeRegistry;

// Web requests and their handlers.
void RegisterNetTypes(TypeRegistry& types);

}  // namespace Engine
