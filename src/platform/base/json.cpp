/*
 * Reads, writes and looks into JSON documents on top of nlohmann::json. ParseJson first scans the
 * raw text for depth, then parses it, and turns the library's errors into FormatError. The member
 * getters build on one another: RequiredMember calls OptionalMember, which finds the member with
 * FindMember and tests it with Holds before converting it.
 */
#include "platform/base/json.h"

#include "platform/base/errors.h"
#include "platform/base/format.h"
#include "platform/base/numbers.h"
#include "platform/base/text.h"

namespace Engine {
namespace {

// The depth is checked on the text, before anything is built.
bool IsTooDeep(std::string_view text) {
  int depth = 0;
  for (size_t at = 0; at < text.size(); ++at) {
    const std::string_view rest = text.substr(at);
    if (rest[0] == '"') {
      // Brackets inside strings must not count. A backslash skips the character after it, so \"
      // does not end the string.
      for (++at; at < text.size() && text[at] != '"'; ++at) at += text[at] == '\\';
    } else if (rest.starts_with("//")) {
      at += std::min(rest.find_first_of("\r\n"), rest.size());
    } else if (rest.starts_with("/*")) {
      at += std::min(rest.find("*/", 2), rest.size()) + 1;
    } else if (rest[0] == '[' || rest[0] == '{') {
      if (++depth > kMaxJsonDepth) return true;
    } else if (rest[0] == ']' || rest[0] == '}') {
      --depth;
    }
  }
  return false;
}

template <class T>
bool Holds(const Json& value) {
  // bool counts as integral too, so it has to be tested first.
  if constexpr (std::same_as<T, bool>) {
    return value.is_boolean();
  } else if constexpr (std::integral<T>) {
    // Values past the int64_t range exist only as unsigned, so these are compared as such:
    // 3000000000 fits uint32_t but not int32_t.
    if (value.is_number_unsigned()) return std::in_range<T>(value.get<uint64_t>());
    return value.is_number_integer() && std::in_range<T>(value.get<int64_t>());
  } else if constexpr (std::floating_point<T>) {
    return value.is_number() && std::abs(value.get<double>()) <= std::numeric_limits<T>::max();
  } else {
    return value.is_string();
  }
}

}  // namespace

Json ParseJson(std::string_view text, std::string_view source) {
  const auto refuse = [&](std::string_view reason) {
    return FormatError(Format("{0}{1}invalid JSON: {2}", source, source.empty() ? "" : ": ", reason));
  };
  if (IsTooDeep(text)) throw refuse("it is nested too deeply");
  try {
    return Json::parse(text, nullptr, /*allow_exceptions=*/true, /*ignore_comments=*/true);
  } catch (const Json::exception& error) {
    // What was last read is left out: the document may hold secrets.
    throw refuse(Text::SplitOnce(Text::SplitOnce(error.what(), "] ").second, "; last read").first);
  }
}

std::optional<Json> TryParseJson(std::string_view text) {
  try {
    return ParseJson(text);
  } catch (const FormatError&) {
    return std::nullopt;
  }
}

std::string DumpJson(const Json& document, int indent) {
  return document.dump(indent, ' ', /*ensure_ascii=*/false, Json::error_handler_t::replace);
}

Json JsonFloat(float value) { return Parse<double>(ToText(value)); }

const Json* FindMember(const Json& object, std::string_view name) {
  // The library's find gives end() for anything but an object. The result points into `object` and
  // lives no longer than it.
  const auto member = object.find(name);
  return member != object.end() && !member->is_null() ? &*member : nullptr;
}

template <class T>
std::optional<T> OptionalMember(const Json& object, std::string_view name) {
  const Json* member = FindMember(object, name);
  if (!member) return std::nullopt;
  // Tested first, because get<T>() converts between number types unasked and would not report a
  // value that does not fit.
  if (!Holds<T>(*member)) {
    throw FormatError(Format("the member \"{0}\" must be a {1}, and cannot be this {2}", name, Json(T()).type_name(),
                             member->type_name()));
  }
  return member->get<T>();
}

template <class T>
T RequiredMember(const Json& object, std::string_view name) {
  std::optional<T> member = OptionalMember<T>(object, name);
  if (!member) throw FormatError(Format("the member \"{0}\" is missing", name));
  return *std::move(member);
}

// The templates are defined in this source, so a type not listed below fails to link.
#define INSTANTIATE(T)                                                     \
  template std::optional<T> OptionalMember(const Json&, std::string_view); \
  template T RequiredMember(const Json&, std::string_view)
INSTANTIATE(bool);
INSTANTIATE(int32_t);
INSTANTIATE(uint32_t);
INSTANTIATE(int64_t);
INSTANTIATE(uint64_t);
INSTANTIATE(float);
INSTANTIATE(double);
INSTANTIATE(std::string);

}  // namespace Engine
