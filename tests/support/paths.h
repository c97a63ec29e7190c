// Where a test finds the checkout and the programs built with it.
#pragma once

#include <string>
#include <string_view>

namespace Testing {

std::string SourcePath(std::string_view relative);
std::string BuildPath(std::string_view relative);

}  // namespace Testing
