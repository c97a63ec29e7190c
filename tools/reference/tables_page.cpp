/*
 * Writes, for each table of the catalogue, its queries and then the columns of its rows. The
 * tables share their declarations, whose names are patterns: DeclarationOf fills in the table to
 * find the one for a query. TableSections must substitute the table's own row and key types before
 * it asks the writer for a line, or the line would show those of the table before.
 */
#include "tools/reference/tables_page.h"

#include <algorithm>

#include "config/store/row_types.h"
#include "config/store/store_types.h"
#include "platform/base/errors.h"
#include "platform/base/text.h"
#include "platform/reflect/convert.h"

namespace Reference {
namespace {

using namespace Engine;
using namespace gen::conf::conf_loader;

// Those of a row, and then those of the records in its columns.
std::string Columns(const Type& row) {
  std::string text;
  std::vector<const Type*> records{&row};
  // Walks by index because records found in columns are appended during the loop. A column that is
  // a list counts as its element type. The check for known records keeps each to one block and
  // ends the walk where records refer to each other.
  for (size_t i = 0; i < records.size(); ++i) {
    text += Format("\n{0}\n", NameOf(*records[i]));
    for (const Field* column : records[i]->Fields()) {
      const Type& type = column->GetType();
      text += Format("  {0}: {1}\n", column->name, NameOf(type));
      const Type* held = type.list ? &type.list->ElementType() : &type;
      if (held->Kind() == TypeKind::Class && std::ranges::count(records, held) == 0) records.push_back(held);
    }
  }
  return text;
}

const Declaration& DeclarationOf(const Overload& overload, const TableInfo& table,
                                 std::span<const Declaration> declarations) {
  const Method& query = *overload.method;
  for (const Declaration& declaration : declarations) {
    // The owner must match as well, since the filled-in name alone could fit a method of another
    // class.
    if (declaration.owner != query.owner->Name() || !declaration.name ||
        gen::conf::QueryName(*declaration.name, table) != query.name)
      continue;
    // A query by key is declared once for numbers and once for texts.
    if (overload.parameters.empty() || declaration.parameters.at(0).type.name == NameOf(overload.parameters[0].type()))
      return declaration;
  }
  // Thrown at once, unlike the problems that the writer collects.
  throw InvalidOperationError(query.FullName() + ": its declaration was not found");
}

}  // namespace

bool IsTableQuery(const Overload& overload) {
  // Compares addresses: a query's data points to its table's entry in the catalogue.
  return std::ranges::any_of(kCatalogue, [&](const TableInfo& table) { return overload.data == &table; });
}

std::string TableSections(const Type& data, std::span<const Declaration> declarations, MemberWriter& writer) {
  std::string text;
  for (const TableInfo& table : kCatalogue) {
    const Type& rows = RowSetType(table);
    // A row set is either a map by key or a plain list; for a list the key is written as int32_t
    // below.
    const Type& row = rows.map ? rows.map->ElementType() : rows.list->ElementType();
    writer.Substitute(CppTypeName(typeid(TableRows)), rows);
    writer.Substitute(CppTypeName(typeid(TableRow)), row);
    writer.Substitute(CppTypeName(typeid(TableKey)), rows.map ? rows.map->KeyType() : TypeOf<int32_t>());

    text += Format("\n## {0}\n\n```\n", table.name);
    for (const Method* query : data.Methods()) {
      const Overload& overload = query->overloads.front();
      if (overload.data == &table)
        text += writer.CallLine(overload, DeclarationOf(overload, table, declarations)) + "\n";
    }
    text += Columns(row) + "```\n";
  }
  return text;
}

}  // namespace Reference
