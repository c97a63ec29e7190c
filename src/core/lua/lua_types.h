// Describes the Lua host's classes, the kit and the layers below them to scripts and scene files.
#pragma once

namespace Engine {
class TypeRegistry;
}

namespace LumoKit {

void RegisterLuaTypes(Engine::TypeRegistry& types);

}  // namespace LumoKit
