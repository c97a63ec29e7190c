// Values as JSON. A table or a map becomes an object whose names are its keys' texts, a list an array, and any other
// object its stored fields.
//
// Raises ArgumentError for a function, for two keys with one text, and for what contains itself or is nested deeper
// than kMaxJsonDepth.
#pragma once

#include "platform/base/json_fwd.h"
#include "platform/reflect/value.h"

namespace Engine {

void AddToJsonObject(const Table& table, Json& object);

}  // namespace Engine
