/*
 * Parses and checks dotted versions. Parse ends in the constructor, whose checks let Major and
 * Minor read the first two parts without testing the size.
 */
#include "assets/update/version.h"

#include <algorithm>

#include "platform/base/errors.h"
#include "platform/base/numbers.h"
#include "platform/base/text.h"

namespace Assets {

using namespace Engine;

Version::Version(std::vector<int32_t> parts) : parts_(std::move(parts)) {
  // The size is tested first because the minimum of an empty list is undefined.
  if (parts_.size() < 2 || parts_.size() > 4 || std::ranges::min(parts_) < 0) {
    throw FormatError(Format("'{0}' is no version", ToString()));
  }
}

Version Version::Parse(std::string_view text) {
  std::vector<int32_t> parts;
  for (const std::string& part : Text::Split(text, ".")) {
    const auto number = TryParse<int32_t>(part);
    if (!number) throw FormatError(Format("'{0}' is no version", text));
    parts.push_back(*number);
  }
  return Version(std::move(parts));
}

std::string Version::ToString() const { return Text::Join(".", parts_); }

}  // namespace Assets
