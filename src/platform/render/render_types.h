// Describes this library's classes to scripts and scene files.
#pragma once

namespace Engine {

class TypeRegistry;

void RegisterRenderTypes(TypeRegistry& types);

// The parts of the above.
void RegisterPictureTypes(TypeRegistry& types);
void RegisterMaterialTypes(TypeRegistry& types);
void RegisterRendererTypes(TypeRegistry& types);
void RegisterPhysicsTypes(TypeRegistry& types);

}  // namespace Engine
