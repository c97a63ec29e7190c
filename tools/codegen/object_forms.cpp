#include "tools/codegen/generators.h"
#include "tools/codegen/source_text.h"

namespace Codegen {
namespace {

std::string PropertyType(const Field& field) {
  std::string type = field.type.name;
  if (field.type.kind == Type::Kind::Table) type = fmt::format("std::shared_ptr<{}T>", type);
  if (field.type.kind == Type::Kind::String) type = field.is_vector ? "std::string" : "std::optional<std::string>";
  return field.is_vector ? fmt::format("Engine::List<{}>", type) : type;
}

void WriteEnum(SourceText& out, const Enum& type) {
  std::string names;
  out.Note(type.comment);
  out.Line("enum class {} : {} {{", type.name, type.underlying_type);
  for (const Enum::Member& member : type.members) {
    out.Line("  {} = {},", member.name, member.value);
    names += ", " + member.name;
  }
  out.Line("}};\nLUMO_ENUM_NAMES({}{})\n", type.name, names);
}

void WriteObjectForm(SourceText& out, const Table& table) {
  out.Line("");
  out.Note(table.comment);
  out.Line("struct {}T{} {{", table.name, table.is_polymorphic ? " : Formats::Polymorphic" : "");
  out.Line("  using ObjectForm = {}T;\n  static const Formats::TableLayout kLayout;\n", table.name);
  for (const Field& field : table.fields) {
    out.Note(field.comment, "  ");
    out.Line("  {} {}{};", PropertyType(field), field.property, field.IsScalar() ? " = " + field.default_value : "");
  }
  if (table.is_root) {
    out.Line(R"(
  Engine::Bytes SerializeToBinary() const {{ return Formats::Serialize(*this); }}
  static std::shared_ptr<{0}T> DeserializeFromBinary(std::string_view bytes) {{
    return Formats::Deserialize<{0}T>(bytes);
  }})",
             table.name);
  }
  out.Line("}};");
}

}  // namespace

std::string ObjectFormsHeader(const Schema& schema) {
  SourceText out(schema.path + ".fbs");
  out.Line("#pragma once\n");
  for (const std::string& dependency : schema.dependencies) out.Include(dependency);
  out.Include("formats/runtime/object_form");
  if (!schema.enums.empty()) out.Include("platform/base/enum_names");
  out.OpenNamespace(schema.name_space);
  for (const Enum& type : schema.enums) WriteEnum(out, type);
  for (const Table& table : schema.tables) out.Line("struct {}T;", table.name);
  for (const Table& table : schema.tables) WriteObjectForm(out, table);
  out.CloseNamespace(schema.name_space);
  return out.Take();
}

}  // namespace Codegen
