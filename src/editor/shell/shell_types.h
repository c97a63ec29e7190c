// Describes the editor's shell, and the layers below it, to scene files and to the binding by name.
#pragma once

namespace Engine {
class TypeRegistry;
}

namespace Match3Editor {

void RegisterEditorShellTypes(Engine::TypeRegistry& types);

// The parts of the above.
void RegisterEditorWidgetTypes(Engine::TypeRegistry& types);
void RegisterEditorGridTypes(Engine::TypeRegistry& types);
void RegisterEditorToolTypes(Engine::TypeRegistry& types);

}  // namespace Match3Editor
