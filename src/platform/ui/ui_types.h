// Describes the UI toolkit, and the layers below it, to scripts and scene files.
#pragma once

namespace Engine {

class TypeRegistry;

void RegisterUiTypes(TypeRegistry& types);

// The parts of the above.
void RegisterGraphicTypes(TypeRegistry& types);
void RegisterTextTypes(TypeRegistry& types);
void RegisterLayoutTypes(TypeRegistry& types);
void RegisterEventTypes(TypeRegistry& types);
void RegisterControlTypes(TypeRegistry& types);
void RegisterScrollingTypes(TypeRegistry& types);

}  // namespace Engine
