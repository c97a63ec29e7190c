// What scripts need of the base library beyond Lua's own: characters, folders, files, paths, conversions and unique
// ids.
#pragma once

namespace Engine {

class TypeRegistry;

void RegisterLibraryTypes(TypeRegistry& types);

}  // namespace Engine
