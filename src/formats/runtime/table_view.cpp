/*
 * Reads strings, vectors and sub-tables in place: find the field, follow its relative offset, then
 * take the count or the elements. Only an index is checked here, so the offsets and counts must
 * have been verified before. The results point into the buffer and copy nothing.
 */
#include "formats/runtime/table_view.h"

#include "platform/base/errors.h"
#include "platform/base/format.h"

namespace Formats {

std::optional<TableView> TableView::Table(uint16_t id) const {
  const char* field = Find(id);
  if (!field) return std::nullopt;
  return TableView(Follow(field));
}

std::optional<std::string_view> TableView::RawBytes(uint16_t id, size_t width) const {
  const char* field = Find(id);
  if (!field) return std::nullopt;
  const char* vector = Follow(field);
  // The count is in elements but the view in bytes: 3 elements of width 4 give 12.
  return std::string_view(ElementsOf(vector), CountOf(vector) * width);
}

int TableView::Length(uint16_t id) const {
  const char* field = Find(id);
  return field ? static_cast<int>(CountOf(Follow(field))) : 0;
}

std::optional<std::string_view> TableView::StringAt(uint16_t id, int index) const {
  const char* element = FindElement(id, index, sizeof(uint32_t));
  if (!element) return std::nullopt;
  // An element's offset counts from the element itself, not from the start of the vector.
  return TextOf(Follow(element));
}

std::optional<TableView> TableView::TableAt(uint16_t id, int index) const {
  const char* element = FindElement(id, index, sizeof(uint32_t));
  if (!element) return std::nullopt;
  return TableView(Follow(element));
}

const char* TableView::FindElement(uint16_t id, int index, size_t width) const {
  const char* field = Find(id);
  if (!field) return nullptr;
  const char* vector = Follow(field);
  if (index < 0 || static_cast<uint32_t>(index) >= CountOf(vector)) {
    throw Engine::OutOfRangeError(
        Engine::Format("Index {0} is outside a vector of length {1}", index, CountOf(vector)));
  }
  // Element 2 of width 4 begins 12 bytes into the vector, after the count and two elements.
  return ElementsOf(vector) + index * width;
}

}  // namespace Formats
