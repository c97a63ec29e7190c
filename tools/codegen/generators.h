// The files that are generated. They hold declarations and descriptions only: the code that verifies, unpacks and
// packs a table exists once, in formats/runtime.
#pragma once

#include <span>
#include <string>

#include "tools/codegen/schema.h"

namespace Codegen {

// x.h: the enumerations, and the object form `XT` of each table.
std::string ObjectFormsHeader(const Schema& schema);

// x_accessors.h: the accessor `X` of each table, with its builder functions.
std::string AccessorsHeader(const Schema& schema);

// catalog.h and catalog.cpp: the layouts of all tables of a folder such as "formats/save", and the list of them.
std::string CatalogHeader(const std::string& folder);
std::string CatalogSource(const std::string& folder, std::span<const Schema> schemas);

// types.h and types.cpp: the folder's `RegisterTypes`, which describes its enumerations and the object forms that are
// open to the scripts.
std::string TypesHeader(const std::string& folder);
std::string TypesSource(const std::string& folder, std::span<const Schema> schemas);

}  // namespace Codegen
