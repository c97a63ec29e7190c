// Descriptions for the reference to be made of. The build reads their declarations.
#pragma once

#include "platform/reflect/type_registry.h"

namespace Sample {

void DescribeNamed(Engine::TypeRegistry& types);
void DescribeUnnamed(Engine::TypeRegistry& types);

}  // namespace Sample
