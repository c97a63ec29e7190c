#include <cstring>

#include "bench/bench.h"
#include "formats/runtime/pack.h"
#include "formats/save/user_data.h"
#include "platform/base/errors.h"

// The floor is flatc's own object API for the same schema, moved out of the way of our names.
#define gen stock
#include "user_data_generated.h"
#undef gen

namespace {

using namespace Formats;

constexpr size_t kListLength = 4;

void Fill(const TableLayout& layout, void* object);

// The save record has no lists of strings, so a string is always a property.
void FillValue(const FieldLayout& field, void* value) {
  if (field.child) {
    Fill(*field.child->layout, field.child->emplace(value));
  } else if (field.kind == ValueKind::String) {
    *static_cast<std::optional<std::string>*>(value) = field.name;
  } else {
    std::memset(value, 1, field.width);
  }
}

// Gives every field at every depth a value that is stored.
void Fill(const TableLayout& layout, void* object) {
  for (const FieldLayout& field : layout.fields) {
    if (field.list) {
      std::byte* first = field.list->emplace(field.PropertyOf(object), kListLength);
      for (size_t i = 0; i < kListLength; ++i) FillValue(field, first + i * field.list->element_size);
    } else {
      FillValue(field, field.PropertyOf(object));
    }
  }
}

std::unique_ptr<stock::fbs::UserDataT> StockRead(const Engine::Bytes& bytes) {
  flatbuffers::Verifier verifier(reinterpret_cast<const uint8_t*>(bytes.data()), bytes.size());
  if (!stock::fbs::VerifyUserDataBuffer(verifier)) throw Engine::FormatError("flatc's verifier refuses our record");
  return stock::fbs::UnPackUserData(bytes.data());
}

Engine::Bytes StockWrite(const stock::fbs::UserDataT& save) {
  Builder builder(65536);
  builder.Finish(stock::fbs::UserData::Pack(builder, &save));
  return FinishedBytes(builder);
}

}  // namespace

LUMO_BENCH(formats, bench) {
  using gen::fbs::UserDataT;
  UserDataT save;
  Fill(UserDataT::kLayout, &save);
  const Engine::Bytes bytes = save.SerializeToBinary();
  const auto stock_save = StockRead(bytes);

  bench.Compare(
      "verify and unpack a full save record", 2.0, [&] { Bench::Keep(UserDataT::DeserializeFromBinary(bytes)); },
      [&] { Bench::Keep(StockRead(bytes)); });
  bench.Compare(
      "pack a full save record", 2.0, [&] { Bench::Keep(save.SerializeToBinary()); },
      [&] { Bench::Keep(StockWrite(*stock_save)); });
}
