// A dotted version of two to four numbers, none negative. A part that is not given ranks below 0: 1.8 < 1.8.0.
#pragma once

#include <compare>
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

namespace Assets {

class Version {
 public:
  // Both raise FormatError for what is no version.
  explicit Version(std::vector<int32_t> parts);
  static Version Parse(std::string_view text);

  int32_t Major() const { return parts_[0]; }
  int32_t Minor() const { return parts_[1]; }
  std::string ToString() const;
  auto operator<=>(const Version&) const = default;

 private:
  std::vector<int32_t> parts_;
};

}  // namespace Assets
