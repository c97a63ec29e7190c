#include "tools/codegen/generators.h"
#include "tools/codegen/source_text.h"

namespace Codegen {
namespace {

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
    .name = "{1}.{0}", .fields = {2}, .write_order = {3}, .create = Formats::Create<{0}T>}};
)",
           table.name, schema.name_space, fields_span, order_span);
}

}  // namespace

std::string CatalogHeader(const std::string& folder) {
  SourceText out(folder);
  out.Line("#pragma once\n");
  out.Include("formats/runtime/layout");
  out.OpenNamespace(NamespaceOfFolder(folder));
  out.Line("extern const std::span<const TableLayout* const> kTables;");
  out.CloseNamespace(NamespaceOfFolder(folder));
  return out.Take();
}

std::string CatalogSource(const std::string& folder, std::span<const Schema> schemas) {
  SourceText out(folder);
  out.Include(folder + "/catalog");
  for (const Schema& schema : schemas) out.Include(schema.path);
  out.Include("formats/runtime/describe_field");
  out.Line("\n// Clang gives true offsets in polymorphic classes too.");
  out.Line("#pragma clang diagnostic ignored \"-Winvalid-offsetof\"");

  std::vector<std::string> tables;
  for (const Schema& schema : schemas) {
    out.OpenNamespace(schema.name_space);
    for (const Table& table : schema.tables) {
      WriteLayout(out, schema, table);
      tables.push_back(fmt::format("&{}::{}T::kLayout", CppName(schema.name_space), table.name));
    }
    out.CloseNamespace(schema.name_space);
  }

  out.OpenNamespace(NamespaceOfFolder(folder));
  const std::string tables_span = WriteArray(out, "const TableLayout*", "kLayouts", tables);
  out.Line("constinit const std::span<const TableLayout* const> kTables = {};", tables_span);
  out.CloseNamespace(NamespaceOfFolder(folder));
  return out.Take();
}

}  // namespace Codegen
