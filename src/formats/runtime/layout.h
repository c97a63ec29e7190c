// The generated description of a table, which ties its fields in a buffer to the properties of its object form.
// Verifying, unpacking and packing are written once and follow these descriptions.
#pragma once

#include <cstddef>
#include <cstdint>
#include <memory>
#include <optional>
#include <span>
#include <string_view>

namespace Formats {

struct TableLayout;

// An enumeration has the kind of the integer that it is stored as.
enum class ValueKind : uint8_t {
  Bool,
  Int8,
  UInt8,
  Int16,
  UInt16,
  Int32,
  UInt32,
  Int64,
  UInt64,
  Float,
  Double,
  String,
  Table
};

// Reaches the object behind a `std::shared_ptr<XT>` without knowing `XT`.
struct ChildAccess {
  const TableLayout* layout;
  // Points it at a new object, and returns that.
  void* (*emplace)(void* pointer);
  void (*reset)(void* pointer);
  const void* (*get)(const void* pointer);
};

// Reaches the elements of an `Engine::List<T>` without knowing `T`.
struct ListAccess {
  struct Elements {
    const std::byte* first;
    size_t count;
  };

  size_t element_size;
  // Points it at a new list of `count` elements, and returns the first.
  std::byte* (*emplace)(void* list, size_t count);
  // None for a null list.
  std::optional<Elements> (*get)(const void* list);
};

struct FieldLayout {
  // The property's name.
  const char* name;
  uint16_t id;
  // Of the property within the object form.
  uint16_t offset;
  // Of the value; for a vector, of each element.
  ValueKind kind;
  uint8_t width;
  // A scalar's default as it would be stored, in the low `width` bytes.
  uint64_t default_bits = 0;
  // Set if the values are tables.
  const ChildAccess* child = nullptr;
  // Set if the field is a vector.
  const ListAccess* list = nullptr;

  bool IsScalar() const { return kind < ValueKind::String && !list; }
  void* PropertyOf(void* object) const { return static_cast<std::byte*>(object) + offset; }
  const void* PropertyOf(const void* object) const { return static_cast<const std::byte*>(object) + offset; }
};

struct TableLayout {
  // With its namespace: "gen.fbs.UserData".
  std::string_view name;
  // In id order, without the deprecated ones.
  std::span<const FieldLayout> fields;
  // Positions in `fields`, in the order in which they are written.
  std::span<const uint16_t> write_order;
  // Makes a new object form.
  std::shared_ptr<void> (*create)();
};

}  // namespace Formats
