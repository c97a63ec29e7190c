/*
 * Fills an object form from a verified table, one field of the layout at a time. A field that the
 * buffer lacks arrives as a null pointer, which each helper turns into the default, null or an
 * empty list, so no old value survives. Sub-tables recurse, whether they stand alone or in a list.
 */
#include "formats/runtime/unpack.h"

#include <string>

namespace Formats {
namespace {

void UnpackScalar(const FieldLayout& field, const char* stored, void* property) {
  const void* source = stored ? static_cast<const void*>(stored) : &field.default_bits;
  // A constant size lets the copy become a single move. A Bool is converted instead of copied, so
  // that a stored byte of 2 becomes a proper true.
  if (field.width == 4) {
    std::memcpy(property, source, 4);
  } else if (field.width == 8) {
    std::memcpy(property, source, 8);
  } else if (field.kind == ValueKind::Bool) {
    *static_cast<bool*>(property) = Load<bool>(source);
  } else {
    std::memcpy(property, source, field.width);
  }
}

void UnpackString(const char* stored, std::optional<std::string>& property) {
  if (stored) {
    property.emplace(TextOf(Follow(stored)));
  } else {
    property.reset();
  }
}

void UnpackChild(const ChildAccess& child, const char* stored, void* pointer) {
  if (stored) {
    UnpackTable(*child.layout, TableView(Follow(stored)), child.emplace(pointer));
  } else {
    child.reset(pointer);
  }
}

void UnpackList(const FieldLayout& field, const char* stored, void* property) {
  const size_t count = stored ? CountOf(Follow(stored)) : 0;
  // This comes before the test for 0, so that an absent list is replaced by an empty one too.
  std::byte* element = field.list->emplace(property, count);
  if (count == 0) return;
  const char* source = ElementsOf(Follow(stored));
  if (field.kind < ValueKind::String) {
    std::memcpy(element, source, count * field.width);
    return;
  }
  // The two sides advance by different strides: the width of an offset in the buffer, and the size
  // of the object form's element in memory.
  for (size_t i = 0; i < count; ++i, source += field.width, element += field.list->element_size) {
    if (field.child) {
      UnpackChild(*field.child, source, element);
    } else {
      *reinterpret_cast<std::string*>(element) = TextOf(Follow(source));
    }
  }
}

}  // namespace

void UnpackTable(const TableLayout& layout, TableView table, void* object) {
  for (const FieldLayout& field : layout.fields) {
    const char* stored = table.Find(field.id);
    void* property = field.PropertyOf(object);
    // Lists are tested before children, because a list of tables has both set.
    if (field.IsScalar()) {
      UnpackScalar(field, stored, property);
    } else if (field.list) {
      UnpackList(field, stored, property);
    } else if (field.child) {
      UnpackChild(*field.child, stored, property);
    } else {
      UnpackString(stored, *static_cast<std::optional<std::string>*>(property));
    }
  }
}

}  // namespace Formats
