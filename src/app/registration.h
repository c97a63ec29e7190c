#pragma once

namespace Engine {
class TypeRegistry;
}

namespace Match3 {

// The types of every library, and the launch's own.
void RegisterAllTypes(Engine::TypeRegistry& types);
// Included by it.
void RegisterBridgeTypes(Engine::TypeRegistry& types);

}  // namespace Match3
