// The gate that all bytes pass before they are read.
#pragma once

#include <string_view>

#include "formats/runtime/layout.h"
#include "formats/runtime/table_view.h"

namespace Formats {

// The root table of `bytes`, once everything that `layout` reaches from it is known to lie inside them.
// Throws a FormatError that names the damaged field.
TableView VerifyRoot(const TableLayout& layout, std::string_view bytes [[clang::lifetimebound]]);

}  // namespace Formats
