// Object forms and their conversion to and from bytes.
//
// Every table `X` has an object form `XT`: a plain record with one property for each field, which may be derived from.
// - Writing leaves out a scalar that equals its default and a null string, list or sub-object. An empty string or list
//   is written. A null entry in a list of tables is a NullReferenceError.
// - Reading replaces every property. An absent string or sub-object becomes null, but an absent list a new empty one.
//   Deprecated and unknown ids are dropped.
// - Bytes are verified before anything is read, whatever their alignment. Damaged ones raise a FormatError and change
//   nothing; bytes that trail the buffer are ignored.
//
// Nothing is shared between calls, so threads may work on different objects at once.
#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <string_view>

#include "platform/base/bytes.h"
#include "platform/base/list.h"

namespace Formats {

struct TableLayout;

// The base of the object forms whose tables are marked `polymorphic`; see attributes.fbs.
struct Polymorphic {
  virtual ~Polymorphic() = default;
};

// `object` is an object form of the type that `layout` describes.
Engine::Bytes Serialize(const TableLayout& layout, const void* object);
void DeserializeInto(const TableLayout& layout, std::string_view bytes, void* object);

// A finished buffer with `object` as its root. Any table may head a buffer, not only the root of a schema.
template <class T>
Engine::Bytes Serialize(const T& object) {
  return Serialize(T::kLayout, static_cast<const T::ObjectForm*>(&object));
}

template <class T>
void DeserializeInto(std::string_view bytes, T& object) {
  DeserializeInto(T::kLayout, bytes, static_cast<T::ObjectForm*>(&object));
}

template <class T>
std::shared_ptr<T> Deserialize(std::string_view bytes) {
  auto object = std::make_shared<T>();
  DeserializeInto(bytes, *object);
  return object;
}

// For `[ubyte]` fields, which mostly hold a nested buffer. The view of a null list is empty.
Engine::List<uint8_t> ToByteList(std::string_view bytes);
std::string_view ViewOf(const Engine::List<uint8_t>& list [[clang::lifetimebound]]);

}  // namespace Formats
