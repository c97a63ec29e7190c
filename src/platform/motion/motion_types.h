// Describes tweens, clips, skeletons, splines and particles, and the layers below them, to scripts and scene files.
#pragma once

namespace Engine {

class TypeRegistry;

void RegisterMotionTypes(TypeRegistry& types);

// The parts of the above.
void RegisterTweenTypes(TypeRegistry& types);
void RegisterClipTypes(TypeRegistry& types);
void RegisterSkeletonTypes(TypeRegistry& types);
void RegisterParticleTypes(TypeRegistry& types);

}  // namespace Engine
