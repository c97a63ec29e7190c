/*
 * Declares the function that enters the editor's AI types in a TypeRegistry.
 */
#pragma once

namespace Engine {
class TypeRegistry;
}

namespace Match3Editor {

void RegisterEditorAiTypes(Engine::TypeRegistry& types);

}  // namespace Match3Editor
