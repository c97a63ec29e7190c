// One table of a verified buffer, read in place by field id. It is valid while the buffer is unchanged.
// Values are copied out bytewise, so the buffer need not be aligned.
#pragma once

#include <bit>
#include <cstdint>
#include <cstring>
#include <optional>
#include <string_view>
#include <type_traits>

namespace Formats {

static_assert(std::endian::native == std::endian::little, "values are copied between buffers and memory as they are");

template <class T>
T Load(const void* at) {
  if constexpr (std::is_same_v<T, bool>) {
    return Load<uint8_t>(at) != 0;
  } else {
    T value;
    std::memcpy(&value, at, sizeof value);
    return value;
  }
}

// A string, vector or table is reached through an offset that counts from where it is stored.
inline const char* Follow(const char* offset) { return offset + Load<uint32_t>(offset); }

// A string or vector is its number of elements, followed by them.
inline uint32_t CountOf(const char* vector) { return Load<uint32_t>(vector); }
inline const char* ElementsOf(const char* vector) { return vector + sizeof(uint32_t); }
inline std::string_view TextOf(const char* string) { return {ElementsOf(string), CountOf(string)}; }

class TableView {
 public:
  // The vtable begins with its own size and the table's; the positions of the fields follow.
  static constexpr size_t kVtableHeaderSize = 4;

  explicit TableView(const char* table)
      : table_(table), vtable_(table - Load<int32_t>(table)), vtable_size_(Load<uint16_t>(vtable_)) {}

  size_t VtableSize() const { return vtable_size_; }

  // The field's position within the table; 0 when it is absent.
  uint16_t PositionOf(uint16_t id) const {
    const size_t slot = kVtableHeaderSize + sizeof(uint16_t) * id;
    return slot < vtable_size_ ? Load<uint16_t>(vtable_ + slot) : 0;
  }

  // Where the field is stored; null when it is absent.
  const char* Find(uint16_t id) const {
    const uint16_t position = PositionOf(id);
    return position != 0 ? table_ + position : nullptr;
  }

  template <class T>
  T Scalar(uint16_t id, T default_value) const {
    const char* field = Find(id);
    return field ? Load<T>(field) : default_value;
  }
  std::optional<TableView> Table(uint16_t id) const;
  // The text of a string, or the elements of a vector of scalars.
  std::optional<std::string_view> RawBytes(uint16_t id, size_t width) const;

  // An absent vector has length 0, and gives 0 or none for any index. For a vector that is present, an index outside it
  // is an OutOfRangeError.
  int Length(uint16_t id) const;
  template <class T>
  T ScalarAt(uint16_t id, int index) const {
    const char* element = FindElement(id, index, sizeof(T));
    return element ? Load<T>(element) : T{};
  }
  std::optional<std::string_view> StringAt(uint16_t id, int index) const;
  std::optional<TableView> TableAt(uint16_t id, int index) const;

 private:
  const char* FindElement(uint16_t id, int index, size_t width) const;

  const char* table_;
  const char* vtable_;
  uint16_t vtable_size_;
};

}  // namespace Formats
