/*
 * Expands composite formats: FormatList copies the literal text and turns doubled braces into
 * single ones, while AppendHole splits each hole into index, width and format, has the argument
 * append its own text, and pads it. Whatever cannot be read raises FormatError through Refuse.
 */
#include "platform/base/format.h"

#include <cstdlib>

#include "platform/base/errors.h"
#include "platform/base/numbers.h"
#include "platform/base/text.h"

namespace Engine {
namespace {

// The limit also keeps the lowest int32_t, which has no positive twin, away from std::abs.
constexpr int32_t kMaxWidth = 10'000;

[[noreturn]] void Refuse(std::string_view composite, std::string_view reason) {
  throw FormatError(Format("bad format \"{0}\": {1}", composite, reason));
}

void AppendHole(std::string& out, std::string_view hole, std::span<const FormatArgument> arguments,
                std::string_view composite) {
  const auto [head, format] = Text::SplitOnce(hole, ":");
  const auto [index_text, width_text] = Text::SplitOnce(head, ",");
  const auto index = TryParse<uint32_t>(index_text);
  // Comparing sizes tells a hole with no comma, whose width is 0, from one with a comma.
  const auto width = head.size() == index_text.size() ? 0 : TryParse<int32_t>(width_text);
  if (!index || !width || *width > kMaxWidth || *width < -kMaxWidth) Refuse(composite, "a hole is malformed");
  if (*index >= arguments.size()) Refuse(composite, "a hole has no argument");

  const size_t start = out.size();
  arguments[*index].AppendTo(out, format);
  if (*width == 0) return;
  // Only what this hole added is measured. "ab" under width 5 gets three spaces before it, under
  // -5 three after; longer text is left whole.
  const size_t length = Text::Length(std::string_view(out).substr(start));
  const auto wanted = static_cast<size_t>(std::abs(*width));
  if (length < wanted) out.insert(*width > 0 ? start : out.size(), wanted - length, ' ');
}

}  // namespace

std::string FormatList(std::string_view composite, std::span<const FormatArgument> arguments) {
  std::string out;
  std::string_view rest = composite;
  for (size_t brace; (brace = rest.find_first_of("{}")) != std::string_view::npos;) {
    out += rest.substr(0, brace);
    rest.remove_prefix(brace);
    if (rest.starts_with("{{") || rest.starts_with("}}")) {
      out += rest[0];
      rest.remove_prefix(2);
      continue;
    }
    const size_t close = rest.find('}');
    // A close of 0 is a lone "}", since "}}" was taken above.
    if (close == 0 || close == std::string_view::npos) Refuse(composite, "a brace is unmatched");
    AppendHole(out, rest.substr(1, close - 1), arguments, composite);
    rest.remove_prefix(close + 1);
  }
  out += rest;
  return out;
}

}  // namespace Engine
