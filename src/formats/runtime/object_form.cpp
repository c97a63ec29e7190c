/*
 * Each direction is a single pass. An object is packed into a fresh builder and copied out of it,
 * while bytes are verified before any property is written.
 */
#include "formats/runtime/object_form.h"

#include "formats/runtime/pack.h"
#include "formats/runtime/unpack.h"
#include "formats/runtime/verify.h"

namespace Formats {

Engine::Bytes Serialize(const TableLayout& layout, const void* object) {
  // Only the first allocation; the builder grows when an object needs more.
  constexpr size_t kInitialCapacity = 65536;
  Builder builder(kInitialCapacity);
  builder.Finish(PackTable(builder, layout, object));
  return FinishedBytes(builder);
}

void DeserializeInto(const TableLayout& layout, std::string_view bytes, void* object) {
  // The argument is evaluated first, so a FormatError leaves before UnpackTable has begun.
  UnpackTable(layout, VerifyRoot(layout, bytes), object);
}

Engine::List<uint8_t> ToByteList(std::string_view bytes) {
  const auto* first = reinterpret_cast<const uint8_t*>(bytes.data());
  return std::make_shared<std::vector<uint8_t>>(first, first + bytes.size());
}

std::string_view ViewOf(const Engine::List<uint8_t>& list) {
  if (!list) return {};
  return {reinterpret_cast<const char*>(list->data()), list->size()};
}

}  // namespace Formats
