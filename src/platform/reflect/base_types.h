// The descriptions with which the registry starts.
#pragma once

namespace Engine {

class TypeRegistry;

void RegisterBaseTypes(TypeRegistry& types);
void RegisterMathsTypes(TypeRegistry& types);

}  // namespace Engine
