#pragma once

namespace Engine {

class TypeRegistry;

// The asset manager, its packages, operations and handles.
void RegisterPackageTypes(TypeRegistry& types);

}  // namespace Engine
