// The Type of a C++ class, for headers that do not need the conversions of convert.h.
#pragma once

#include <concepts>
#include <memory>
#include <type_traits>

#include "platform/reflect/type.h"

namespace Engine {

namespace Detail {

// A type that lives as long as the process.
Type& NewType(TypeKind kind, const std::type_info* cpp_type, std::string name = {});

template <class T>
Type& NewClassType() {
  Type& type = NewType(TypeKind::Class, &typeid(T));
  type.is_handle = std::derived_from<T, Object>;
  type.is_plain = std::is_trivially_copyable_v<T>;
  if constexpr (std::derived_from<T, Object> && std::is_default_constructible_v<T>) {
    type.make_object = [] { return std::unique_ptr<Object>(new T()); };
  }
  return type;
}

template <class T>
Type& EditClassType() {
  static Type& type = NewClassType<T>();
  return type;
}

}  // namespace Detail

// Every class has one, described or not.
template <class T>
const Type& ClassType() {
  return Detail::EditClassType<std::remove_cv_t<T>>();
}

}  // namespace Engine
