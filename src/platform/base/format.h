// Composite formats, the same in every locale: Format("{0} took {1:0.###} s", name, seconds).
//
// A hole is {index[,width][:format]}; a negative width pads on the right, and "{{" and "}}" are braces. Numbers take a
// standard format (D, E, F, G, N, P, R or X, with a precision: "F3", "x8") or a picture ("00", "0.###", "#,##0", "0%",
// "+0;-0;0"), and round half away from zero. With no format a float prints the shortest text that reads back as the
// same float. Booleans print as True and False, named enumerations by name, absent values as nothing, and any type
// with a ToString() member by that.
#pragma once

#include <concepts>
#include <cstdint>
#include <span>
#include <string>
#include <string_view>
#include <type_traits>

#include "platform/base/enum_names.h"

namespace Engine {

// One argument of a format, with its type erased. It refers to the value, which must outlive it.
class FormatArgument {
 public:
  template <class T>
  explicit FormatArgument(const T& value) : value_(&value), append_(&AppendErased<T>) {}

  void AppendTo(std::string& out, std::string_view format) const { append_(out, value_, format); }

 private:
  static void AppendInteger(std::string& out, uint64_t bits, bool is_signed, size_t size, std::string_view format);
  static void AppendReal(std::string& out, float value, std::string_view format);
  static void AppendReal(std::string& out, double value, std::string_view format);

  template <class T>
  static void AppendErased(std::string& out, const void* value, std::string_view format) {
    Append(out, *static_cast<const T*>(value), format);
  }

  template <class T>
  static void Append(std::string& out, const T& value, std::string_view format) {
    if constexpr (std::same_as<T, bool>) {
      out += value ? "True" : "False";
    } else if constexpr (std::same_as<T, char>) {
      out += value;
    } else if constexpr (std::integral<T>) {
      AppendInteger(out, static_cast<uint64_t>(value), std::is_signed_v<T>, sizeof(T), format);
    } else if constexpr (std::floating_point<T>) {
      AppendReal(out, value, format);
    } else if constexpr (std::is_enum_v<T>) {
      if constexpr (NamedEnum<T>) {
        if (format.empty()) return void(out += EnumName(value));
      }
      Append(out, +static_cast<std::underlying_type_t<T>>(value), format);
    } else if constexpr (std::same_as<T, const char*> || std::same_as<T, char*>) {
      if (value) out += value;
    } else if constexpr (std::convertible_to<const T&, std::string_view>) {
      out += std::string_view(value);
    } else if constexpr (requires { value.ToString(format); }) {
      out += format.empty() ? value.ToString() : value.ToString(format);
    } else if constexpr (requires { value.ToString(); }) {
      out += value.ToString();
    } else {
      static_assert(requires { *value; }, "this type has no text: give it a ToString() member");
      if (value) Append(out, *value, format);
    }
  }

  const void* value_;
  void (*append_)(std::string&, const void*, std::string_view);
};

// Raises FormatError for a malformed format or a hole with no argument.
std::string FormatList(std::string_view composite, std::span<const FormatArgument> arguments);

template <class... Args>
std::string Format(std::string_view composite, const Args&... arguments) {
  const std::initializer_list<FormatArgument> erased = {FormatArgument(arguments)...};
  return FormatList(composite, erased);
}

// What the hole "{0:format}" would print.
template <class T>
std::string ToText(const T& value, std::string_view format = {}) {
  std::string text;
  FormatArgument(value).AppendTo(text, format);
  return text;
}

}  // namespace Engine
