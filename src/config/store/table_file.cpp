// A generated map forgets the order of its entries and owns its rows, so the containers of a table file are walked here
// and only the rows are left to the generated code. The walk reads what protobuf's own parser reads: fields in any
// order, unknown ones skipped, absent ones at their default.
#include <limits>

#include <google/protobuf/arena.h>
#include <google/protobuf/descriptor.h>
#include <google/protobuf/io/coded_stream.h>
#include <google/protobuf/message.h>
#include <google/protobuf/stubs/common.h>
#include <google/protobuf/wire_format_lite.h>

#include "config/schemas/table_schema.h"
#include "config/store/table.h"
#include "platform/base/errors.h"
#include "platform/base/format.h"

namespace gen::conf::conf_loader {
namespace {

namespace pb = google::protobuf;
using Wire = pb::internal::WireFormatLite;

constexpr uint32_t Delimited(int field) { return Wire::MakeTag(field, Wire::WIRETYPE_LENGTH_DELIMITED); }

// A tag is the field number shifted left by three, plus the wire type: 1 << 3 | 0 = 8 for a number
// key, 1 << 3 | 2 = 10 for a text key, 2 << 3 | 2 = 18 for a value. Comparing whole tags checks
// the wire type as well, so a known field sent with another type is passed over like an unknown
// one.
constexpr uint32_t kNumberKey = Wire::MakeTag(1, Wire::WIRETYPE_VARINT);
constexpr uint32_t kTextKey = Delimited(1);
constexpr uint32_t kValue = Delimited(2);

pb::ArenaOptions RowArenaOptions() {
  pb::ArenaOptions options;
  // Caps the blocks at 65536 bytes, which limits the space left unused at the end of the last one.
  options.max_block_size = size_t{64} * 1024;
  return options;
}

class TableFileParser {
 public:
  explicit TableFileParser(const TableInfo& table)
      : table_(table),
        prototype_(
            *pb::MessageFactory::generated_factory()->GetPrototype(&RowSchema(*FindTableSchema(table.file_name)))) {}

  TableFile Parse(std::string_view bytes) {
    // The walk below counts positions and lengths in int, so a size above 2147483647 would not
    // survive the casts.
    Require(bytes.size() <= std::numeric_limits<int32_t>::max(), "it is too large");
    TableFile file;
    auto foundation = std::make_shared<RowSet>();
    ForEachField(bytes, [&](const Field& field) {
      if (field.tag == Delimited(kFoundationField)) ReadRow(field.bytes, *foundation);
      if (field.tag == Delimited(kTagsField)) ReadTag(field.bytes, file.tags);
      if (field.tag == Delimited(kPatchesField)) ReadTag(field.bytes, file.patches);
    });
    file.foundation = std::move(foundation);
    return file;
  }

 private:
  struct Field {
    uint32_t tag = 0;
    uint64_t number = 0;
    std::string_view bytes;
  };

  void Require(bool condition, std::string_view otherwise) const {
    if (!condition) throw Engine::FormatError(Engine::Format("{0} is malformed: {1}", table_.file_name, otherwise));
  }

  template <class Visit>
  void ForEachField(std::string_view message, Visit visit) const {
    const int size = static_cast<int>(message.size());
    pb::io::CodedInputStream in(reinterpret_cast<const uint8_t*>(message.data()), size);
    while (in.CurrentPosition() < size) {
      Field field{.tag = in.ReadTagNoLastTag()};
      // Zero is not a valid field number and is also what a failed tag read gives, so one test
      // covers both.
      Require(Wire::GetTagFieldNumber(field.tag) != 0 && ReadValue(in, message, field), "a field is broken or cut off");
      visit(field);
    }
  }

  static bool ReadValue(pb::io::CodedInputStream& in, std::string_view message, Field& field) {
    switch (Wire::GetTagWireType(field.tag)) {
      case Wire::WIRETYPE_VARINT: return in.ReadVarint64(&field.number);
      case Wire::WIRETYPE_LENGTH_DELIMITED: {
        int length = 0;
        if (!in.ReadVarintSizeAsInt(&length)) return false;
        // The stream now stands at the first byte of the content, so its position is the offset
        // into `message`. If the length overruns the end, substr cuts the view short, but Skip
        // then fails and the field is refused.
        field.bytes = message.substr(in.CurrentPosition(), length);
        return in.Skip(length);
      }
      default: return Wire::SkipField(&in, field.tag);
    }
  }

  std::string Text(std::string_view bytes) const {
    Require(pb::internal::IsStructurallyValidUTF8(bytes.data(), static_cast<int>(bytes.size())), "a key is not UTF-8");
    return std::string(bytes);
  }

  void ReadTag(std::string_view entry, RowSetsByTag& sets) {
    std::string tag;
    auto rows = std::make_shared<RowSet>();
    ForEachField(entry, [&](const Field& field) {
      if (field.tag == kTextKey) tag = Text(field.bytes);
      if (field.tag != kValue) return;
      ForEachField(field.bytes, [&](const Field& row) {
        if (row.tag == Delimited(kFoundationField)) ReadRow(row.bytes, *rows);
      });
    });
    // A tag that occurs twice in a file keeps the rows of its later entry alone.
    sets.insert_or_assign(tag, std::move(rows));
  }

  // `bytes` is a map entry, or in a slice table the row itself.
  void ReadRow(std::string_view bytes, RowSet& rows) {
    pb::Message* message = prototype_.New(arena_.get());
    // This shares ownership of the arena but points at the message, which has no deleter of its
    // own.
    AnyRow row(arena_, message);
    if (!table_.IsMap()) {
      MergeInto(*message, bytes);
      return rows.Append(std::move(row));
    }

    const bool by_text = table_.shape == TableShape::StringMap;
    // An entry may leave out a key that has its default value, so an absent one means 0 or the
    // empty text.
    int32_t number = 0;
    std::string text;
    ForEachField(bytes, [&](const Field& field) {
      if (field.tag == kValue) MergeInto(*message, field.bytes);
      // A negative int32 travels as a 64-bit varint, and the cast keeps its low 32 bits: 2^64 - 1
      // becomes -1.
      if (field.tag == kNumberKey) number = static_cast<int32_t>(field.number);
      if (field.tag == kTextKey && by_text) text = Text(field.bytes);
    });
    // Stored after the walk, because the value may come before the key in the entry.
    by_text ? rows.Set(text, std::move(row)) : rows.Set(number, std::move(row));
  }

  void MergeInto(pb::Message& row, std::string_view bytes) const {
    // Merging does not clear the row first, so a value split over several fields adds up to one
    // row. Partial means that missing required fields are not an error.
    Require(row.ParseFrom<pb::MessageLite::kMergePartial>(
                pb::stringpiece_internal::StringPiece(bytes.data(), bytes.size())),
            "a row does not parse");
  }

  const TableInfo& table_;
  const pb::Message& prototype_;
  // All rows of a file live in one arena, which each of them keeps alive.
  std::shared_ptr<pb::Arena> arena_ = std::make_shared<pb::Arena>(RowArenaOptions());
};

}  // namespace

TableFile ParseTableFile(const TableInfo& table, std::string_view bytes) { return TableFileParser(table).Parse(bytes); }

}  // namespace gen::conf::conf_loader
