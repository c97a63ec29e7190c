// The page of the configuration tables: for each its queries and, from its schema, its columns.
#pragma once

#include <span>
#include <string>

#include "tools/reference/member_writer.h"

namespace Reference {

// Whether it is one of the queries that each table has.
bool IsTableQuery(const Engine::Overload& overload);

// `data` is the class that holds the queries.
std::string TableSections(const Engine::Type& data, std::span<const Declaration> declarations, MemberWriter& writer);

}  // namespace Reference
