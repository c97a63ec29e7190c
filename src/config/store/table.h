// One table as a snapshot holds it. A table that has been stored never changes: to change it, copy it, which shares all
// its rows, and store the copy. That is what lets readers run beside loads, and results outlive them.
#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "config/store/catalogue.h"
#include "config/store/row_set.h"
#include "platform/base/ordered_map.h"

namespace gen::conf::conf_loader {

// The tag of a table's base rows.
inline constexpr std::string_view kFoundationTag = "$$foundation$$";

using RowSetsByTag = Engine::OrderedMap<std::string, RowSetPtr>;

// What a table file holds.
struct TableFile {
  RowSetPtr foundation = NoRows();
  RowSetsByTag tags;
  RowSetsByTag patches;
};

// Reads a whole file, keeping the order of its rows and tags, or throws a FormatError.
TableFile ParseTableFile(const TableInfo& table, std::string_view bytes);

struct Table {
  TableFile rows;
  // For the foundation and for every tag, as of the last load. Slice tables have none.
  Engine::OrderedMap<std::string, std::shared_ptr<const KeyList>> sorted_keys;
  // Set by any load; a table without it is loaded by its next query. It belongs here and not to the visitor because a
  // load may go into a snapshot that is never published, or into one that is about to be replaced.
  bool loaded = false;

  // Lays a file over the rows, applies the patches and sorts the keys. Foundation rows merge by key, or are appended in
  // a slice table; a tag or a patch is replaced whole.
  void Merge(const TableFile& file, const TableInfo& table);
};

using TablePtr = std::shared_ptr<const Table>;

}  // namespace gen::conf::conf_loader
