/*
 * Translates between numbers and names by searching the member list in order, so among equal
 * values the first listed name wins.
 */
#include "platform/base/enum_names.h"

#include <algorithm>

namespace Engine {

std::string EnumNames::NameOf(int64_t value) const {
  const auto member = std::ranges::find(members_, value, &Member::value);
  return member != members_.end() ? std::string(member->name) : std::to_string(value);
}

std::optional<int64_t> EnumNames::ValueOf(std::string_view name) const {
  const auto member = std::ranges::find(members_, name, &Member::name);
  if (member == members_.end()) return std::nullopt;
  return member->value;
}

// With "A, B" the first call gives "A" and leaves ", B"; the next skips the comma and space and
// gives "B".
std::string_view EnumNames::TakeName(std::string_view& names) {
  names.remove_prefix(names.find_first_not_of(", "));
  const std::string_view name = names.substr(0, names.find_first_of(", "));
  names.remove_prefix(name.size());
  return name;
}

}  // namespace Engine
