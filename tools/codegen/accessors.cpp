#include "tools/codegen/generators.h"
#include "tools/codegen/source_text.h"

namespace Codegen {
namespace {

// How a builder refers to a value, or to an element, that has been written already.
std::string ElementArgument(const Type& type) {
  if (type.kind == Type::Kind::Scalar) return type.name;
  return fmt::format("Formats::Offset<{}>", type.kind == Type::Kind::String ? "flatbuffers::String" : type.name);
}

std::string FieldArgument(const Field& field) {
  const std::string element = ElementArgument(field.type);
  return field.is_vector ? fmt::format("Formats::VectorOffset<{}>", element) : element;
}

// Getters that return another accessor are defined after all classes, so that the order of the tables does not matter.
void WriteTableGetter(SourceText& out, std::string& deferred, const Table& table, const Field& field) {
  const char* parameter = field.is_vector ? "int j" : "";
  out.Line("  std::optional<{}> {}({}) const;", field.type.name, field.property, parameter);
  deferred +=
      fmt::format("inline std::optional<{0}> {1}::{2}({3}) const {{ return Wrap<{0}>(view_.{4}); }}\n", field.type.name,
                  table.name, field.property, parameter,
                  field.is_vector ? fmt::format("TableAt({}, j)", field.id) : fmt::format("Table({})", field.id));
}

void WriteGetters(SourceText& out, std::string& deferred, const Table& table, const Field& field) {
  const auto getter = [&](std::string_view pattern) {
    out.Line("  {}", fmt::format(fmt::runtime(pattern), fmt::arg("Y", field.property), fmt::arg("T", field.type.name),
                                 fmt::arg("id", field.id), fmt::arg("default", field.default_value)));
  };
  out.Note(field.comment, "  ");
  if (field.type.kind == Type::Kind::Table) {
    WriteTableGetter(out, deferred, table, field);
  } else if (field.type.kind == Type::Kind::String && field.is_vector) {
    getter("std::optional<std::string> {Y}(int j) const {{ return Copy(view_.StringAt({id}, j)); }}");
  } else if (field.type.kind == Type::Kind::String) {
    getter("std::optional<std::string> {Y}() const {{ return Copy(view_.RawBytes({id}, 1)); }}");
    getter("std::optional<std::string_view> Get{Y}Bytes() const {{ return view_.RawBytes({id}, 1); }}");
    getter("std::optional<Engine::Bytes> Get{Y}Array() const {{ return {Y}(); }}");
  } else if (field.is_vector) {
    getter("{T} {Y}(int j) const {{ return view_.ScalarAt<{T}>({id}, j); }}");
    getter("std::optional<std::string_view> Get{Y}Bytes() const {{ return view_.RawBytes({id}, sizeof({T})); }}");
    getter(field.type.name == "uint8_t"
               ? "std::optional<Engine::Bytes> Get{Y}Array() const {{ return Copy(Get{Y}Bytes()); }}"
               : "std::optional<std::vector<{T}>> Get{Y}Array() const {{ return CopyAs<{T}>(Get{Y}Bytes()); }}");
  } else {
    getter("{T} {Y}() const {{ return view_.Scalar<{T}>({id}, {default}); }}");
  }
  if (field.is_vector) getter("int {Y}Length() const {{ return view_.Length({id}); }}");
}

void WriteFieldBuilders(SourceText& out, const Field& field) {
  out.Line("  static void Add{}(Formats::Builder& builder, {} value) {{ Formats::AddField(builder, {}, value{}); }}",
           field.property, FieldArgument(field), field.id, field.IsScalar() ? ", " + field.default_value : "");
  if (!field.is_vector) return;
  out.Line(R"(  static {0} Create{1}Vector(Formats::Builder& builder, std::span<const {2}> data) {{
    return builder.CreateVector(data.data(), data.size());
  }}
  static void Start{1}Vector(Formats::Builder& builder, size_t count) {{ builder.StartVector(count, {3}); }})",
           FieldArgument(field), field.property, ElementArgument(field.type), field.type.width);
  if (field.type.kind != Type::Kind::Scalar) return;
  // The builder copies scalars as one block anyway.
  out.Line("  static constexpr auto Create{0}VectorBlock = Create{0}Vector;", field.property);
}

void WriteOneCallBuilder(SourceText& out, const Table& table) {
  // The suffix keeps a field's name clear of keywords, types and the other variables.
  std::string parameters;
  for (const Field& field : table.fields) {
    parameters += fmt::format(",\n      {} {}Value = {}", FieldArgument(field), field.name,
                              field.IsScalar() ? field.default_value : "{}");
  }
  out.Line("  static Formats::Offset<{0}> Create{0}(Formats::Builder& builder{1}) {{", table.name, parameters);
  out.Line("    const auto start = Start{}(builder);", table.name);
  for (size_t i : table.WriteOrder()) {
    out.Line("    Add{}(builder, {}Value);", table.fields[i].property, table.fields[i].name);
  }
  out.Line("    return End{}(builder, start);\n  }}", table.name);
}

void WriteBuilders(SourceText& out, const Table& table) {
  out.Line(R"(
  [[nodiscard]] static uint32_t Start{0}(Formats::Builder& builder) {{ return builder.StartTable(); }}
  static Formats::Offset<{0}> End{0}(Formats::Builder& builder, uint32_t start) {{ return builder.EndTable(start); }})",
           table.name);
  for (const Field& field : table.fields) WriteFieldBuilders(out, field);
  if (table.HasOneCallBuilder()) WriteOneCallBuilder(out, table);
  if (!table.is_root) return;
  for (const std::string_view finish : {"Finish", "FinishSizePrefixed"}) {
    out.Line(
        "  static void {1}{0}Buffer(Formats::Builder& builder, Formats::Offset<{0}> root) {{ builder.{1}(root); }}",
        table.name, finish);
  }
}

void WriteAccessor(SourceText& out, std::string& deferred, const Table& table) {
  out.Line("");
  out.Note(table.comment);
  out.Line(R"(class {0} : public Formats::Accessor<{0}, {0}T> {{
 public:
  using Accessor::Accessor;
  static {0} GetRootAs{0}(std::string_view bytes [[clang::lifetimebound]]) {{ return VerifiedRoot(bytes); }}
)",
           table.name);
  for (const Field& field : table.fields) WriteGetters(out, deferred, table, field);
  WriteBuilders(out, table);
  out.Line("}};");
}

}  // namespace

std::string AccessorsHeader(const Schema& schema) {
  SourceText out(schema.path + ".fbs");
  out.Line("#pragma once\n");
  for (const std::string& dependency : schema.dependencies) out.Include(dependency + "_accessors");
  out.Include(schema.path);
  out.Include("formats/runtime/accessor");
  out.OpenNamespace(schema.name_space);
  for (const Table& table : schema.tables) out.Line("class {};", table.name);
  std::string deferred;
  for (const Table& table : schema.tables) WriteAccessor(out, deferred, table);
  if (!deferred.empty()) out.Line("\n{}", deferred);
  out.CloseNamespace(schema.name_space);
  return out.Take();
}

}  // namespace Codegen
