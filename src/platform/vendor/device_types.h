// Describes the audio, video, haptics, Java and debug console layers.
#pragma once

namespace Engine {

class TypeRegistry;

void RegisterDeviceTypes(TypeRegistry& types);

}  // namespace Engine
