// Describes the kit's classes to scripts and scene files.
#pragma once

namespace Engine {
class TypeRegistry;
}

namespace LumoKit {

void RegisterKitTypes(Engine::TypeRegistry& types);

// The parts of the above.
void RegisterServiceTypes(Engine::TypeRegistry& types);
void RegisterSdkValueTypes(Engine::TypeRegistry& types);
void RegisterQuasiTypes(Engine::TypeRegistry& types);

}  // namespace LumoKit
