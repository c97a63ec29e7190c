// Describes the tween facade, the designers' tween components and the flights to scripts and scene files.
#pragma once

namespace Engine {
class TypeRegistry;
}

namespace Match3::Animation {

void RegisterAnimationTweenTypes(Engine::TypeRegistry& types);

// The parts of the above.
void RegisterDesignerTypes(Engine::TypeRegistry& types);
void RegisterFlightTypes(Engine::TypeRegistry& types);

}  // namespace Match3::Animation
