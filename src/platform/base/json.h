// JSON documents whose members keep their order. A heavy header: include it from sources only.
#pragma once

#include <optional>
#include <string>
#include <string_view>

#include <nlohmann/json.hpp>

#include "platform/base/json_fwd.h"

namespace Engine {

// Deeper documents are refused, since copying or printing one recurses.
inline constexpr int kMaxJsonDepth = 128;

// Raises FormatError, naming `source` (a file's path, say), the line and the column. Comments are allowed.
Json ParseJson(std::string_view text, std::string_view source = {});
std::optional<Json> TryParseJson(std::string_view text);

// On one line unless `indent` is given. Bytes that are not UTF-8 become U+FFFD.
std::string DumpJson(const Json& document, int indent = -1);

// The number that prints as this float's shortest text: 0.1, where the float itself would give 0.10000000149011612.
Json JsonFloat(float value);

// Null when `object` is no object, or the member is missing or null.
const Json* FindMember(const Json& object, std::string_view name);

// A member as a bool, a string, a float, a double or an integer of 32 or 64 bits: nothing when it is missing or null,
// and FormatError, naming it, when it has another type or does not fit.
template <class T>
std::optional<T> OptionalMember(const Json& object, std::string_view name);
// The same, raising FormatError for a missing member too.
template <class T>
T RequiredMember(const Json& object, std::string_view name);

}  // namespace Engine
