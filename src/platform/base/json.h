// JSON documents whose members keep their order and are found in constant time. Adding a member may move the others.
// A heavy header: include it from sources only.
#pragma once

#include <optional>
#include <string>
#include <string_view>

#include <nlohmann/json.hpp>

#include "platform/base/json_fwd.h"
#include "platform/base/ordered_map.h"

namespace Engine {

// An OrderedMap with what else the JSON library asks of an object's storage. Its own ordered one finds a name by
// walking.
template <class Name, class Value, class...>
class JsonMembers : public OrderedMap<Name, Value> {
 public:
  using key_compare = std::equal_to<>;

  JsonMembers() = default;
  template <class Iterator>
  JsonMembers(Iterator first, Iterator last) {
    for (; first != last; ++first) emplace(first->first, first->second);
  }

  auto cbegin() const { return this->begin(); }
  auto cend() const { return this->end(); }
  size_t count(KeyView<Name> name) const { return this->contains(name); }
  size_t max_size() const { return UINT32_MAX; }

  auto emplace(KeyView<Name> name, Value value) { return this->try_emplace(name, std::move(value)); }
  auto insert(const std::pair<Name, Value>& member) { return emplace(member.first, member.second); }
};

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
