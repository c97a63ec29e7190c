// Appends JSON's scalars to a buffer without allocating anything else.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>

namespace Match3 {

// With its quotation marks. Bytes that are not UTF-8 become U+FFFD.
void AppendJsonString(std::string& out, std::string_view text);
void AppendJsonInteger(std::string& out, int64_t value);
// The shortest form that reads back the same, and "2.0" for 2. JSON has no NaN or infinity, so they are strings.
void AppendJsonNumber(std::string& out, double value);

}  // namespace Match3
