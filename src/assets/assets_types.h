/*
 * Declares the one call that registers asset types with a type registry.
 */
#pragma once

namespace Engine {
class TypeRegistry;
}

namespace Assets {

void RegisterAssetsTypes(Engine::TypeRegistry& types);

}  // namespace Assets
