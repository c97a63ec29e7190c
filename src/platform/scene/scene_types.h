#pragma once

namespace Engine {

class TypeRegistry;

// Scene objects, transforms, scenes, assets, time, the application and the device.
void RegisterSceneTypes(TypeRegistry& types);
// Called by it.
void DescribeDevice(TypeRegistry& types);

}  // namespace Engine
