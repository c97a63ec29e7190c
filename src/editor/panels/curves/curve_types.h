/*
 * Declares the function that registers the curve panel's types with a type registry.
 */
#pragma once

namespace Engine {
class TypeRegistry;
}

namespace Match3Editor {

void RegisterEditorCurveTypes(Engine::TypeRegistry& types);

}  // namespace Match3Editor
