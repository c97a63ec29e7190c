#include "formats/runtime/verify.h"

#include <algorithm>
#include <string>
#include <vector>

#include <flatbuffers/flatbuffers.h>

#include "platform/base/errors.h"
#include "platform/base/format.h"

namespace Formats {
namespace {

// A writer may point many fields at one string or vector, and unpacking copies it for each. These bound the copies, so
// that a small reply cannot ask for gigabytes.
constexpr uint64_t kMostExpansion = 16;
constexpr uint64_t kLeastAllowance = 16 << 20;

// Walks a buffer along the layouts, asking the FlatBuffers verifier about each piece. Positions count from its start.
class Walk {
 public:
  explicit Walk(std::string_view bytes)
      : bytes_(bytes),
        verifier_(At(0), bytes.size()),
        allowance_(std::max(kLeastAllowance, kMostExpansion * bytes.size())) {}

  bool Root(const TableLayout& layout) {
    const size_t root = Target(0);
    return root != 0 && Table(layout, root);
  }

  // After a failure, the way from the root to the damage: ".Album.CardIds".
  const std::string& FailedPath() const { return failed_path_; }

 private:
  const uint8_t* At(size_t position) const { return reinterpret_cast<const uint8_t*>(bytes_.data()) + position; }

  // Where the offset at `position` leads; 0 if that is outside the buffer.
  size_t Target(size_t position) const {
    const uint32_t offset = verifier_.VerifyOffset(position);
    return offset != 0 ? position + offset : 0;
  }

  bool Table(const TableLayout& layout, size_t position) {
    if (!verifier_.VerifyTableStart(At(position))) return false;
    const TableView table(bytes_.data() + position);
    // The verifier would take any four zero bytes for a table without fields, and so most size-prefixed buffers.
    if (table.VtableSize() < TableView::kVtableHeaderSize) return false;
    for (const FieldLayout& field : layout.fields) {
      const uint16_t field_position = table.PositionOf(field.id);
      if (field_position != 0 && !Field(field, position + field_position)) return FailAt(field);
    }
    return verifier_.EndTable();
  }

  bool Field(const FieldLayout& field, size_t position) {
    if (field.IsScalar()) {
      return verifier_.VerifyAlignment(position, field.width) && verifier_.Verify(position, field.width);
    }
    const size_t target = Target(position);
    return target != 0 && (field.list ? Vector(field, target) : StringOrTable(field, target));
  }

  bool StringOrTable(const FieldLayout& field, size_t position) {
    if (field.child) return Table(*field.child->layout, position);
    return verifier_.VerifyString(reinterpret_cast<const flatbuffers::String*>(At(position))) &&
           Spend(Load<uint32_t>(At(position)));
  }

  bool Vector(const FieldLayout& field, size_t position) {
    size_t end = 0;
    if (!verifier_.VerifyVectorOrString(At(position), field.width, &end) || !Spend(end - position)) return false;
    if (field.kind < ValueKind::String) return true;
    for (size_t element = position + sizeof(uint32_t); element < end; element += sizeof(uint32_t)) {
      const size_t target = Target(element);
      if (target == 0 || !StringOrTable(field, target)) return false;
    }
    return true;
  }

  bool Spend(uint64_t size) {
    if (size > allowance_) return false;
    allowance_ -= size;
    return true;
  }

  [[gnu::cold]] bool FailAt(const FieldLayout& field) {
    failed_path_.insert(0, std::string(".") + field.name);
    return false;
  }

  std::string_view bytes_;
  flatbuffers::Verifier verifier_;
  uint64_t allowance_;
  std::string failed_path_;
};

void VerifyAligned(const TableLayout& layout, std::string_view bytes) {
  std::string path;
  if (bytes.size() < FLATBUFFERS_MAX_BUFFER_SIZE) {
    Walk walk(bytes);
    if (walk.Root(layout)) return;
    path = walk.FailedPath();
  }
  throw Engine::FormatError(Engine::Format("Not a valid {0} buffer ({1} bytes){2}", layout.name, bytes.size(),
                                           path.empty() ? "" : ": damaged at " + path.substr(1)));
}

}  // namespace

TableView VerifyRoot(const TableLayout& layout, std::string_view bytes) {
  // The verifier loads whole words, and a buffer nested in a byte vector may start anywhere.
  if (reinterpret_cast<uintptr_t>(bytes.data()) % alignof(uint32_t) == 0) {
    VerifyAligned(layout, bytes);
  } else {
    const std::vector<char> copy(bytes.begin(), bytes.end());
    VerifyAligned(layout, {copy.data(), copy.size()});
  }
  return TableView(Follow(bytes.data()));
}

}  // namespace Formats
