// Describes the records that the editor's forms are built from, and the base of the mediators.
#pragma once

namespace Engine {
class TypeRegistry;
}

namespace Match3Editor {

void RegisterEditorModelTypes(Engine::TypeRegistry& types);

}  // namespace Match3Editor
