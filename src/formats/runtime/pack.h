// From object forms and single values to a buffer under construction.
#pragma once

#include <type_traits>

#include <flatbuffers/flatbuffers.h>

#include "formats/runtime/layout.h"
#include "platform/base/bytes.h"

namespace Formats {

using Builder = flatbuffers::FlatBufferBuilder;
template <class T>
using Offset = flatbuffers::Offset<T>;
template <class T>
using VectorOffset = Offset<flatbuffers::Vector<T>>;

// Writes the strings, vectors and sub-tables of `object` in id order, then its table. A null object gives the null
// offset.
Offset<void> PackTable(Builder& builder, const TableLayout& layout, const void* object);

// A copy of the buffer that `builder` has finished.
Engine::Bytes FinishedBytes(const Builder& builder);

// Add a field to the open table, unless it has its default or is the null offset.
template <class T>
void AddField(Builder& builder, uint16_t id, T value, std::type_identity_t<T> default_value) {
  builder.AddElement(flatbuffers::FieldIndexToOffset(id), value, default_value);
}
template <class T>
void AddField(Builder& builder, uint16_t id, Offset<T> value) {
  builder.AddOffset(flatbuffers::FieldIndexToOffset(id), value);
}

}  // namespace Formats
