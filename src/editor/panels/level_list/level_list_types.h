/*
 * Declares the registration of the level list's views and mediator.
 */
#pragma once

namespace Engine {
class TypeRegistry;
}

namespace Match3Editor {

void RegisterEditorLevelListTypes(Engine::TypeRegistry& types);

}  // namespace Match3Editor
