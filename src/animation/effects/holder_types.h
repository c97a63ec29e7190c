// Describes the atlas cache and the effect holders to scripts and scene files.
#pragma once

namespace Engine {
class TypeRegistry;
}

namespace Match3 {

void RegisterEffectHolderTypes(Engine::TypeRegistry& types);

}  // namespace Match3
