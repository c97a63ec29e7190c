// From a table in a buffer to its object form.
#pragma once

#include "formats/runtime/layout.h"
#include "formats/runtime/table_view.h"

namespace Formats {

// Replaces every property of `object`. Lists and sub-objects are made anew, so whoever shares the old ones keeps them.
void UnpackTable(const TableLayout& layout, TableView table, void* object);

}  // namespace Formats
