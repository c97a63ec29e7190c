// Derives a FieldLayout from the C++ type of a property. Only the generated catalogs include this.
#pragma once

#include <bit>
#include <type_traits>

#include "formats/runtime/layout.h"
#include "formats/runtime/object_form.h"

namespace Formats {
namespace detail {

// The lambdas capture nothing, so they fit the plain function pointers of ChildAccess. Each casts
// back to std::shared_ptr<T>, so the pointer passed in must point to exactly that type.
template <class T>
constexpr ChildAccess kChildAccess{
    .layout = &T::kLayout,
    .emplace = [](void* pointer) -> void* {
      // The property owns the new object and lets go of its former one; the caller gets a bare
      // pointer.
      return (*static_cast<std::shared_ptr<T>*>(pointer) = std::make_shared<T>()).get();
    },
    .reset = [](void* pointer) { static_cast<std::shared_ptr<T>*>(pointer)->reset(); },
    .get = [](const void* pointer) -> const void* { return static_cast<const std::shared_ptr<T>*>(pointer)->get(); },
};

template <class T>
constexpr ListAccess kListAccess{
    .element_size = sizeof(T),
    .emplace =
        [](void* list, size_t count) {
          // New elements start as zeros, or as null pointers if T is a shared_ptr.
          auto& elements = *static_cast<Engine::List<T>*>(list) = std::make_shared<std::vector<T>>(count);
          return reinterpret_cast<std::byte*>(elements->data());
        },
    .get = [](const void* list) -> std::optional<ListAccess::Elements> {
      const auto& elements = *static_cast<const Engine::List<T>*>(list);
      // Keeps a null list apart from an empty one, which gives a count of 0.
      if (!elements) return std::nullopt;
      return ListAccess::Elements{reinterpret_cast<const std::byte*>(elements->data()), elements->size()};
    },
};

template <class T>
consteval ValueKind ScalarKind() {
  using enum ValueKind;
  // Comes first because std::is_signed_v is false for every enumeration, which would make them all
  // unsigned.
  if constexpr (std::is_enum_v<T>) {
    return ScalarKind<std::underlying_type_t<T>>();
  } else if constexpr (std::is_same_v<T, bool>) {
    return Bool;
  } else if constexpr (std::is_floating_point_v<T>) {
    return sizeof(T) == 4 ? Float : Double;
  } else {
    constexpr ValueKind kSigned[] = {Int8, Int16, Int32, Int64};
    constexpr ValueKind kUnsigned[] = {UInt8, UInt16, UInt32, UInt64};
    // The size's trailing zero bits are the index: 4 bytes is binary 100, so 2, which picks Int32
    // or UInt32.
    return (std::is_signed_v<T> ? kSigned : kUnsigned)[std::countr_zero(sizeof(T))];
  }
}

// The part of a layout that follows from the property's type alone.
template <class T>
constexpr FieldLayout kShape{.kind = ScalarKind<T>(), .width = sizeof(T)};
// The field itself holds a 4-byte offset to the characters, hence the width.
template <>
inline constexpr FieldLayout kShape<std::string>{.kind = ValueKind::String, .width = 4};
template <>
inline constexpr FieldLayout kShape<std::optional<std::string>> = kShape<std::string>;
template <class T>
constexpr FieldLayout kShape<std::shared_ptr<T>>{.kind = ValueKind::Table, .width = 4, .child = &kChildAccess<T>};
// Kind, width and child describe one element, and list marks the vector. A list of int32_t has
// kind Int32 and width 4, yet IsScalar is false.
template <class T>
constexpr FieldLayout kShape<Engine::List<T>>{
    .kind = kShape<T>.kind, .width = kShape<T>.width, .child = kShape<T>.child, .list = &kListAccess<T>};

}  // namespace detail

template <class T>
std::shared_ptr<void> Create() {
  // The pointer still destroys the object as a T, though its type is erased.
  return std::make_shared<T>();
}

template <class Property>
consteval FieldLayout DescribeField(const char* name, uint16_t id, uint16_t offset) {
  FieldLayout field = detail::kShape<Property>;
  field.name = name;
  field.id = id;
  field.offset = offset;
  return field;
}

template <class Scalar>
consteval FieldLayout DescribeField(const char* name, uint16_t id, uint16_t offset, Scalar default_value) {
  FieldLayout field = DescribeField<Scalar>(name, id, offset);
  if constexpr (std::is_floating_point_v<Scalar>) {
    // Keeps the bit pattern: 1.0f becomes 0x3F800000, where a cast would give 1.
    field.default_bits = std::bit_cast<std::conditional_t<sizeof(Scalar) == 4, uint32_t, uint64_t>>(default_value);
  } else {
    // A negative default fills the upper bytes with ones too; only the low width bytes count.
    field.default_bits = static_cast<uint64_t>(default_value);
  }
  return field;
}

}  // namespace Formats
