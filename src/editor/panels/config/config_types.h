/*
 * Declares the entry point that takes a type registry for the editor's configuration types.
 */
#pragma once

namespace Engine {
class TypeRegistry;
}

namespace Match3Editor {

void RegisterEditorConfigTypes(Engine::TypeRegistry& types);

}  // namespace Match3Editor
