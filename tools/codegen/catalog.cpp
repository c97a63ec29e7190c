#include "tools/codegen/generators.h"
#include "tools/codegen/source_text.h"

namespace Codegen {
namespace {

// "formats/save" gives "kSaveCatalog".
std::string CatalogName(const std::string& folder) {
  return fmt::format("k{}Catalog", PascalCase(folder.substr(folder.rfind('/') + 1)));
}

// Writes a constant array, which C++ does not allow to be empty, and returns an expression for a span of it.
std::string WriteArray(SourceText& out, std::string_view type, const std::string& name,
                       const std::vector<std::string>& elements) {
  if (elements.empty()) return "{}";
  out.Line("static constexpr {} {}[] = {{\n    {}}};", type, name, fmt::join(elements, ",\n    "));
  return name;
}

void WriteLayout(SourceText& out, const Schema& schema, const Table& table) {
  std::vector<std::string> fields;
  for (const Field& field : table.fields) {
    fields.push_back(fmt::format(R"(Formats::DescribeField<decltype({0}T::{1})>("{1}", {2}, offsetof({0}T, {1}){3}))",
                                 table.name, field.property, field.id,
                                 field.IsScalar() ? ", " + field.default_value : ""));
  }
  std::vector<std::string> order;
  for (size_t i : table.WriteOrder()) order.push_back(std::to_string(i));
  const std::string fields_span = WriteArray(out, "Formats::FieldLayout", "k" + table.name + "Fields", fields);
  const std::string order_span = WriteArray(out, "uint16_t", "k" + table.name + "Order", order);
  out.Line(R"(constinit const Formats::TableLayout {0}T::kLayout{{
    .name = "{1}.{0}", .fields = {2}, .write_order = {3}, .create = Formats::Create<{0}T>,
    .is_root = {4}, .is_open_to_scripts = {5}}};
)",
           table.name, schema.name_space, fields_span, order_span, table.is_root, table.is_open_to_scripts);
}

}  // namespace

std::string CatalogHeader(const std::string& folder) {
  SourceText out(folder);
  out.Line("#pragma once\n");
  out.Include("formats/runtime/layout");
  out.OpenNamespace("Formats");
  out.Line("extern const Catalog {};", CatalogName(folder));
  out.CloseNamespace("Formats");
  return out.Take();
}

std::string CatalogSource(const std::string& folder, std::span<const Schema> schemas) {
  SourceText out(folder);
  out.Include(folder + "/catalog");
  for (const Schema& schema : schemas) out.Include(schema.path);
  out.Include("formats/runtime/describe_field");

  std::vector<std::string> tables;
  for (const Schema& schema : schemas) {
    out.OpenNamespace(schema.name_space);
    for (const Table& table : schema.tables) {
      WriteLayout(out, schema, table);
      tables.push_back(fmt::format("&{}::{}T::kLayout", CppName(schema.name_space), table.name));
    }
    out.CloseNamespace(schema.name_space);
  }

  out.OpenNamespace("Formats");
  const std::string tables_span = WriteArray(out, "const TableLayout*", "kTables", tables);
  out.Line("constinit const Catalog {}{{.tables = {}}};", CatalogName(folder), tables_span);
  out.CloseNamespace("Formats");
  return out.Take();
}

}  // namespace Codegen
