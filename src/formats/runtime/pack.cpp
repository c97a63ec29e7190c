/*
 * Writes an object form into a FlatBuffers builder by walking its layout depth first. A table's
 * strings, vectors and sub-tables go first, because the builder cannot start another object while
 * a table is open. Their offsets are parked on one stack until the table is opened and its fields
 * are added. Lists of tables and single sub-tables come back to the same method, so nesting is
 * plain recursion.
 */
#include "formats/runtime/pack.h"

#include <string>
#include <vector>

#include "formats/runtime/table_view.h"
#include "platform/base/errors.h"
#include "platform/base/format.h"

namespace Formats {
namespace {

class Packer {
 public:
  explicit Packer(Builder& builder) : builder_(builder) {}

  // Slot base + i belongs to field i. If a table of 3 fields holds slots 0 to 2, a child of 2
  // fields takes 3 and 4 and gives them back on return, so the next child starts at 3 again.
  Offset<void> Table(const TableLayout& layout, const void* object) {
    if (!object) return {};
    const size_t base = Reserve(layout.fields.size());
    for (size_t i = 0; i < layout.fields.size(); ++i) {
      const FieldLayout& field = layout.fields[i];
      // A scalar's slot is left as it was, and the second loop does not read it.
      if (!field.IsScalar()) Keep(base + i, OutOfLine(layout, field, field.PropertyOf(object)));
    }
    const uint32_t start = builder_.StartTable();
    // The order holds indices into the fields, not ids, so that it also finds the parked offsets.
    for (uint16_t i : layout.write_order) {
      const FieldLayout& field = layout.fields[i];
      if (field.IsScalar()) {
        AddScalar(field, field.PropertyOf(object));
      } else {
        AddField(builder_, field.id, offsets_[base + i]);
      }
    }
    used_ = base;
    return builder_.EndTable(start);
  }

 private:
  // Children are written before their parent, so their offsets wait on a stack that all levels share.
  size_t Reserve(size_t count) {
    used_ += count;
    // Growing moves the stack but keeps its contents, so callers hold slot numbers and no
    // pointers. Needing 5 slots when there are none makes 10.
    if (used_ > offsets_.size()) offsets_.resize(2 * used_);
    return used_ - count;
  }
  // A function, so that the child is written, and the stack may move, before the slot is looked up.
  void Keep(size_t slot, Offset<void> offset) { offsets_[slot] = offset; }

  Offset<void> OutOfLine(const TableLayout& owner, const FieldLayout& field, const void* property) {
    if (field.list) {
      const auto elements = field.list->get(property);
      // A null list gives the null offset, which AddField leaves out; an empty one has elements
      // with a count of 0 and goes on to be written.
      if (!elements) return {};
      // This relies on the scalar kinds standing before String in ValueKind.
      return field.kind < ValueKind::String ? ScalarVector(field, *elements) : OffsetVector(owner, field, *elements);
    }
    if (field.child) return Child(*field.child, property);
    const auto& text = *static_cast<const std::optional<std::string>*>(property);
    return text ? String(*text) : Offset<void>();
  }

  Offset<void> Child(const ChildAccess& child, const void* pointer) { return Table(*child.layout, child.get(pointer)); }

  Offset<void> String(const std::string& text) {
    CheckRoomFor(text.size());
    return builder_.CreateString(text).Union();
  }

  Offset<void> ScalarVector(const FieldLayout& field, ListAccess::Elements elements) {
    const size_t size = elements.count * field.width;
    CheckRoomFor(size);
    builder_.StartVector(elements.count, field.width);
    // Elements lie in memory just as they do in the buffer, so one copy serves them all: three of
    // width 4 are 12 bytes.
    builder_.PushBytes(reinterpret_cast<const uint8_t*>(elements.first), size);
    return builder_.EndVector(elements.count);
  }

  Offset<void> OffsetVector(const TableLayout& owner, const FieldLayout& field, ListAccess::Elements elements) {
    const size_t base = Reserve(elements.count);
    for (size_t i = 0; i < elements.count; ++i) {
      const std::byte* element = elements.first + i * field.list->element_size;
      Keep(base + i,
           field.child ? Child(*field.child, element) : String(*reinterpret_cast<const std::string*>(element)));
      // Only a null table can end up here, since String gives a real offset even for empty text.
      if (offsets_[base + i].IsNull()) {
        throw Engine::NullReferenceError(
            Engine::Format("{0}T.{1}[{2}] is null, which a buffer cannot hold", owner.name, field.name, i));
      }
    }
    CheckRoomFor(elements.count * field.width);
    // The released slots keep their values, as nothing reserves again before CreateVector has read
    // them.
    used_ = base;
    return builder_.CreateVector(offsets_.data() + base, elements.count).Union();
  }

  // Integers equal their default when their bits do; floats are compared by value, so -0.0 equals 0.0.
  void AddScalar(const FieldLayout& field, const void* property) {
    if (field.kind == ValueKind::Float) return AddAs<float>(field, property);
    if (field.kind == ValueKind::Double) return AddAs<double>(field, property);
    // Signed types can go as unsigned ones of the same width: a default of -1 in 4 bytes is
    // 0xFFFFFFFF on both sides, so the comparison still holds.
    switch (field.width) {
      case 1: return AddAs<uint8_t>(field, property);
      case 2: return AddAs<uint16_t>(field, property);
      case 4: return AddAs<uint32_t>(field, property);
      default: return AddAs<uint64_t>(field, property);
    }
  }

  template <class T>
  void AddAs(const FieldLayout& field, const void* property) {
    // A narrow default is read from the first bytes of default_bits, which are its low ones on a
    // little-endian machine.
    AddField(builder_, field.id, Load<T>(property), Load<T>(&field.default_bits));
  }

  // The builder only asserts its limit, beyond which offsets wrap round.
  void CheckRoomFor(uint64_t size) const {
    if (builder_.GetSize() + size >= FLATBUFFERS_MAX_BUFFER_SIZE) {
      throw Engine::InvalidOperationError("A buffer cannot grow beyond 2 GB");
    }
  }

  Builder& builder_;
  // Slots below used_ belong to tables and vectors still being written; those from used_ on are
  // free and may hold old offsets.
  std::vector<Offset<void>> offsets_;
  size_t used_ = 0;
};

}  // namespace

Offset<void> PackTable(Builder& builder, const TableLayout& layout, const void* object) {
  // The packer lives for one call, so slots still reserved when an exception leaves are dropped
  // with it.
  return Packer(builder).Table(layout, object);
}

Engine::Bytes FinishedBytes(const Builder& builder) {
  return {reinterpret_cast<const char*>(builder.GetBufferPointer()), builder.GetSize()};
}

}  // namespace Formats
