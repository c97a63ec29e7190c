// The start of an object form's description for the scripts. Only the generated types.cpp files include this.
#pragma once

#include "platform/reflect/describe.h"

namespace Formats {

// Even an object form of a few numbers, such as Vec3T, has identity: a script that puts one in a list and changes it
// afterwards changes the list's.
template <class T>
Engine::ClassBuilder<T> DescribeObjectForm(Engine::TypeRegistry& types, std::string_view name) {
  auto type = types.Class<T>(name);
  type.GetType().is_plain = false;
  type.template Factory<[] { return std::make_shared<T>(); }>();
  return type;
}

}  // namespace Formats
