// Describes the platform SDK to scripts.
#pragma once

namespace Engine {
class TypeRegistry;
}

namespace brisvanegame {

void RegisterSdkTypes(Engine::TypeRegistry& types);

// The part of the above that adds the operations which only scripts call.
void RegisterScriptOperations(Engine::TypeRegistry& types);

}  // namespace brisvanegame
