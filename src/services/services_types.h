// Describes the hub, its parts and the platform SDK to scripts.
#pragma once

namespace Engine {
class TypeRegistry;
}

namespace Supports {

void RegisterServicesTypes(Engine::TypeRegistry& types);

}  // namespace Supports
