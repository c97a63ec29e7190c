// Rows and row sets as scripts see them: the store's own objects, uncopied and read-only. A row's members are its
// columns as the schema spells them; a repeated column is a list, and an absent one reads 0, "", false or an empty
// list.
//
// The descriptions are made from the schemas when a script first meets a table. Main thread only.
#pragma once

#include "config/store/catalogue.h"
#include "config/store/row_set.h"
#include "platform/reflect/value.h"

namespace gen::conf::conf_loader {

// In the signature of a query these stand for its table's row, row set and key.
struct TableRow {};
struct TableRows {};
struct TableKey {};

// Nil for null.
Engine::Value RowValue(const TableInfo& table, AnyRow row);
// A map by key, or for a slice table a list.
Engine::Value RowSetValue(const TableInfo& table, RowSetPtr rows);
const Engine::Type& RowSetType(const TableInfo& table);
Engine::Value KeyListValue(std::shared_ptr<const KeyList> keys);
// The key of the row at this position; in a slice table, the position itself.
Engine::Value KeyValue(const KeyList& keys, size_t position);

}  // namespace gen::conf::conf_loader
