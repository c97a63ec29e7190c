/*
 * Declares the call that registers the step-progress tool's view types.
 */
#pragma once

namespace Engine {
class TypeRegistry;
}

namespace Match3Editor {

void RegisterProgressToolTypes(Engine::TypeRegistry& types);

}  // namespace Match3Editor
