/*
 * Formats text whose arguments are known only as Values, by wrapping each in an adapter that
 * FormatList can ask for its text.
 */
#include "platform/reflect/format_values.h"

#include "platform/base/format.h"

namespace Engine {
namespace {

// Lets a number take the format of its hole.
struct Formattable {
  std::string ToString(std::string_view format = {}) const {
    if (value.Kind() == ValueKind::Integer) return ToText(value.AsInteger(), format);
    if (value.Kind() == ValueKind::Number) return ToText(value.AsNumber(), format);
    // The other kinds ignore the format of the hole.
    return value.ToString();
  }

  // Borrowed from the arguments, so it must not outlive them.
  const Value& value;
};

}  // namespace

std::string FormatValues(std::string_view composite, Arguments arguments) {
  std::vector<Formattable> values;
  for (size_t i = 0; i < arguments.Count(); ++i) values.push_back({arguments[i]});
  return FormatList(composite, std::vector<FormatArgument>(values.begin(), values.end()));
}

}  // namespace Engine
