// The names of an enumeration's members, listed once and used by log lines, scene files and scripts alike.
//
//   enum class Axis { Horizontal, Vertical };
//   LUMO_ENUM_NAMES(Axis, Horizontal, Vertical)
//
// The macro stands in the enumeration's namespace; for a nested enumeration, after the class that holds it.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace Engine {

class EnumNames {
 public:
  struct Member {
    std::string_view name;
    int64_t value;
  };

  explicit EnumNames(std::vector<Member> members) : members_(std::move(members)) {}
  // `names` holds one name for each value, separated by commas, and must outlive this object.
  template <class E>
  EnumNames(std::string_view names, std::initializer_list<E> values) {
    for (E value : values) members_.push_back({TakeName(names), static_cast<int64_t>(value)});
  }

  const std::vector<Member>& Members() const { return members_; }
  // The first member with this value; the number itself when there is none.
  std::string NameOf(int64_t value) const;
  std::optional<int64_t> ValueOf(std::string_view name) const;

 private:
  static std::string_view TakeName(std::string_view& names);

  std::vector<Member> members_;
};

template <class E>
concept NamedEnum = requires(E value) { NamesOf(value); };

template <NamedEnum E>
std::string EnumName(E value) {
  return NamesOf(value).NameOf(static_cast<int64_t>(value));
}

}  // namespace Engine

#define LUMO_ENUM_NAMES(Enum, ...)                                       \
  [[maybe_unused]] inline const ::Engine::EnumNames& NamesOf(Enum) {     \
    using enum Enum;                                                     \
    static const ::Engine::EnumNames names(#__VA_ARGS__, {__VA_ARGS__}); \
    return names;                                                        \
  }
