// Describes the effects, and the widget kit that they build on, to scripts and scene files.
#pragma once

namespace Engine {
class TypeRegistry;
}

namespace Match3 {

void RegisterEffectsTypes(Engine::TypeRegistry& types);

// Parts of the above.
void RegisterCandyCaneTypes(Engine::TypeRegistry& types);
void RegisterSnapshotTypes(Engine::TypeRegistry& types);
void RegisterEffectHolderTypes(Engine::TypeRegistry& types);

}  // namespace Match3
