/*
 * Declares the function that registers the property panels' types.
 */
#pragma once

namespace Engine {
class TypeRegistry;
}

namespace Match3Editor {

void RegisterEditorPropertyTypes(Engine::TypeRegistry& types);

}  // namespace Match3Editor
