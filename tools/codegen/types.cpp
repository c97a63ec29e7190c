/*
 * Generates, for one folder of schemas, a header that declares RegisterTypes and a source that
 * defines it. TypesSource gathers the statements of that function in `calls` while it writes the
 * includes and one static Describe function per open table, and prints them last, so each Describe
 * function stands before its use. Which tables are open is settled over all the given schemas at
 * once, because a marked table also opens those that its fields hold.
 */
#include <map>

#include "tools/codegen/generators.h"
#include "tools/codegen/source_text.h"

namespace Codegen {
namespace {

// This has the same form as the type name of a field, so a field's type can be looked up among the
// tables: "gen.fbs" and "Vec2" give "gen::fbs::Vec2".
std::string CppNameOf(const Schema& schema, const std::string& name) { return CppName(schema.name_space + "." + name); }

// The C++ names of the tables that are marked for the scripts, and of all that those hold.
std::set<std::string> OpenTables(std::span<const Schema> schemas) {
  std::map<std::string, const Table*> tables;
  std::vector<std::string> pending;
  for (const Schema& schema : schemas) {
    for (const Table& table : schema.tables) {
      tables[CppNameOf(schema, table.name)] = &table;
      if (table.is_open_to_scripts) pending.push_back(CppNameOf(schema, table.name));
    }
  }
  std::set<std::string> open;
  while (!pending.empty()) {
    const auto found = tables.find(pending.back());
    pending.pop_back();
    // Names that are no table of these schemas, such as scalars and enumerations, are dropped
    // here. The failed insertion of a table that is open already ends the walk when tables hold
    // each other.
    if (found == tables.end() || !open.insert(found->first).second) continue;
    for (const Field& field : found->second->fields) pending.push_back(field.type.name);
  }
  return open;
}

// The other folders whose types the fields use.
std::set<std::string> NeededFolders(const std::string& folder, std::span<const Schema> schemas) {
  std::set<std::string> folders;
  for (const Schema& schema : schemas) {
    // "formats/messages/team" gives "formats/messages"; the set folds several schemas of one
    // folder into one entry.
    for (const std::string& path : schema.dependencies) folders.insert(path.substr(0, path.rfind('/')));
  }
  // Otherwise the folder's RegisterTypes would include itself.
  folders.erase(folder);
  return folders;
}

void WriteDescription(SourceText& out, const Schema& schema, const Table& table) {
  const std::string type = CppNameOf(schema, table.name) + "T";
  out.Line("static void Describe{}(Engine::TypeRegistry& types) {{", table.name);
  out.Line("  auto type = DescribeObjectForm<{}>(types, \"{}.{}T\");", type, schema.name_space, table.name);
  // The property serves twice, as the member that is pointed to and as the name that is
  // registered.
  for (const Field& field : table.fields) out.Line("  type.Field<&{0}::{1}>(\"{1}\");", type, field.property);
  if (table.is_root) {
    out.Line("  type.Method<&{}::SerializeToBinary>(\"SerializeToBinary\");", type);
    out.Line("  type.Static<&{}::DeserializeFromBinary>(\"DeserializeFromBinary\");", type);
  }
  out.Line("}}\n");
}

}  // namespace

std::string TypesHeader(const std::string& folder) {
  SourceText out(folder);
  out.Line("#pragma once\n\nnamespace Engine {{\nclass TypeRegistry;\n}}");
  out.OpenNamespace(NamespaceOfFolder(folder));
  out.Line("void RegisterTypes(Engine::TypeRegistry& types);");
  out.CloseNamespace(NamespaceOfFolder(folder));
  return out.Take();
}

std::string TypesSource(const std::string& folder, std::span<const Schema> schemas) {
  SourceText out(folder);
  std::vector<std::string> calls;
  out.Include(folder + "/types");
  for (const std::string& needed : NeededFolders(folder, schemas)) {
    out.Include(needed + "/types");
    calls.push_back(fmt::format("types.Include({}::RegisterTypes);", CppName(NamespaceOfFolder(needed))));
  }
  for (const Schema& schema : schemas) out.Include(schema.path);
  out.Include("formats/runtime/describe_object_form");

  out.OpenNamespace(NamespaceOfFolder(folder));
  const std::set<std::string> open = OpenTables(schemas);
  for (const Schema& schema : schemas) {
    for (const Enum& type : schema.enums) {
      // Enumerations are registered whether or not an open table uses them; only tables are
      // filtered.
      calls.push_back(
          fmt::format("types.Enum<{}>(\"{}.{}\");", CppNameOf(schema, type.name), schema.name_space, type.name));
    }
    for (const Table& table : schema.tables) {
      if (!open.contains(CppNameOf(schema, table.name))) continue;
      WriteDescription(out, schema, table);
      calls.push_back(fmt::format("Describe{}(types);", table.name));
    }
  }
  // With no calls the body is blank and the parameter unused, hence the attribute in the generated
  // code.
  out.Line("void RegisterTypes([[maybe_unused]] Engine::TypeRegistry& types) {{\n  {}\n}}", fmt::join(calls, "\n  "));
  out.CloseNamespace(NamespaceOfFolder(folder));
  return out.Take();
}

}  // namespace Codegen
