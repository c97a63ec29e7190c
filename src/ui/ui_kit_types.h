// Describes the widget kit, and the layers below it, to scripts and scene files.
#pragma once

namespace Engine {
class TypeRegistry;
}

namespace LumoKit::UI {

void RegisterUiKitTypes(Engine::TypeRegistry& types);

// The parts of the above.
void RegisterKitButtonTypes(Engine::TypeRegistry& types);
void RegisterKitTextTypes(Engine::TypeRegistry& types);
void RegisterKitGraphicTypes(Engine::TypeRegistry& types);

}  // namespace LumoKit::UI
