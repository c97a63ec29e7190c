#include "tools/codegen/schema.h"

#include <algorithm>
#include <cmath>
#include <numeric>
#include <stdexcept>

#include <flatbuffers/reflection_generated.h>
#include <fmt/format.h>

namespace Codegen {
namespace {

constexpr size_t kMostOneCallArguments = 126;

struct ScalarType {
  reflection::BaseType base;
  const char* name;
  int width;
};

constexpr ScalarType kScalarTypes[] = {
    {reflection::Bool, "bool", 1},     {reflection::Byte, "int8_t", 1},     {reflection::UByte, "uint8_t", 1},
    {reflection::Short, "int16_t", 2}, {reflection::UShort, "uint16_t", 2}, {reflection::Int, "int32_t", 4},
    {reflection::UInt, "uint32_t", 4}, {reflection::Long, "int64_t", 8},    {reflection::ULong, "uint64_t", 8},
    {reflection::Float, "float", 4},   {reflection::Double, "double", 8},
};

void Refuse(bool found, std::string_view where, std::string_view what) {
  if (found) throw std::runtime_error(fmt::format("{}: {} are not supported", where, what));
}

const ScalarType& FindScalar(reflection::BaseType base, std::string_view where) {
  const auto* found = std::ranges::find(kScalarTypes, base, &ScalarType::base);
  Refuse(found == std::end(kScalarTypes), where, "unions and arrays");
  return *found;
}

template <class Declaration>
Comment CommentOf(const Declaration& declaration) {
  Comment comment;
  if (const auto* lines = declaration.documentation()) {
    for (const auto* line : *lines) comment.push_back(line->str());
  }
  return comment;
}

bool HasAttribute(const reflection::Object& table, const char* name) {
  return table.attributes() && table.attributes()->LookupByKey(name);
}

// flatc writes the file's name as "//formats/messages/team.fbs".
template <class Declaration>
std::string PathOf(const Declaration& declaration) {
  const std::string file = flatbuffers::GetString(declaration.declaration_file());
  if (!file.starts_with("//")) throw std::runtime_error("no file names inside; run flatc with --bfbs-filenames");
  return file.substr(2, file.rfind('.') - 2);
}

std::string DefaultOf(const reflection::Field& field, const Type& type, std::string_view where) {
  if (type.name == "bool") return field.default_integer() != 0 ? "true" : "false";
  if (type.name == "float" || type.name == "double") {
    Refuse(!std::isfinite(field.default_real()), where, "infinite and NaN defaults");
    return fmt::format("{:#}{}", field.default_real(), type.name == "float" ? "f" : "");
  }
  if (type.name == "int32_t") return std::to_string(field.default_integer());
  if (type.name == "uint64_t") return fmt::format("uint64_t({}u)", static_cast<uint64_t>(field.default_integer()));
  return fmt::format("{}({})", type.name, field.default_integer());
}

class Reader {
 public:
  Reader(const reflection::Schema& source, const std::string& path) : source_(source), schema_{.path = path} {}

  Schema Read() && {
    Refuse(!flatbuffers::GetString(source_.file_ident()).empty(), schema_.path, "file identifiers");
    for (const auto* source : *source_.enums()) {
      if (PathOf(*source) == schema_.path) schema_.enums.push_back(ReadEnum(*source));
    }
    for (const auto* source : *source_.objects()) {
      if (PathOf(*source) == schema_.path) schema_.tables.push_back(ReadTable(*source));
    }
    if (schema_.name_space.empty()) throw std::runtime_error(schema_.path + ".fbs declares nothing");
    return std::move(schema_);
  }

 private:
  // Notes the namespace of a declaration of this file, and returns its short name.
  std::string Declare(const std::string& qualified) {
    const size_t dot = qualified.rfind('.');
    Refuse(dot == std::string::npos, qualified, "declarations outside a namespace");
    if (schema_.name_space.empty()) schema_.name_space = qualified.substr(0, dot);
    Refuse(schema_.name_space != qualified.substr(0, dot), qualified, "several namespaces in one file");
    return qualified.substr(dot + 1);
  }

  // Notes the file that declares a field's type, and returns the type's C++ name.
  template <class Declaration>
  std::string Use(const Declaration& declaration) {
    if (PathOf(declaration) != schema_.path) schema_.dependencies.insert(PathOf(declaration));
    return CppName(declaration.name()->str());
  }

  Enum ReadEnum(const reflection::Enum& source) {
    Enum result{.name = Declare(source.name()->str()), .comment = CommentOf(source)};
    result.underlying_type = FindScalar(source.underlying_type()->base_type(), result.name).name;
    for (const auto* member : *source.values()) result.members.push_back({member->name()->str(), member->value()});
    return result;
  }

  Table ReadTable(const reflection::Object& source) {
    Table table{.name = Declare(source.name()->str()), .comment = CommentOf(source)};
    Refuse(source.is_struct(), table.name, "structs");
    table.is_root = source_.root_table() == &source;
    table.is_open_to_scripts = HasAttribute(source, "script");
    table.is_polymorphic = HasAttribute(source, "polymorphic");
    for (const auto* field : *source.fields()) {
      if (!field->deprecated()) table.fields.push_back(ReadField(*field, table.name + "." + field->name()->str()));
    }
    std::ranges::sort(table.fields, {}, &Field::id);
    return table;
  }

  Field ReadField(const reflection::Field& source, const std::string& where) {
    Field field{.name = source.name()->str(), .id = source.id(), .comment = CommentOf(source)};
    field.property = PascalCase(field.name);
    const reflection::Type& type = *source.type();
    field.is_vector = type.base_type() == reflection::Vector;
    field.type = ReadType(field.is_vector ? type.element() : type.base_type(), type.index(), where);
    Refuse(source.required() || source.key(), where, "required fields and keys");
    Refuse(field.IsScalar() && source.optional(), where, "optional scalars");
    const bool is_enum = field.type.kind == Type::Kind::Scalar && type.index() >= 0;
    Refuse(field.is_vector && (is_enum || field.type.name == "bool"), where, "vectors of enums and of bool");
    if (field.IsScalar()) field.default_value = DefaultOf(source, field.type, where);
    return field;
  }

  Type ReadType(reflection::BaseType base, int index, const std::string& where) {
    if (base == reflection::String) return {.kind = Type::Kind::String};
    if (base == reflection::Obj) return {.kind = Type::Kind::Table, .name = Use(*source_.objects()->Get(index))};
    const ScalarType& scalar = FindScalar(base, where);
    return {.name = index >= 0 ? Use(*source_.enums()->Get(index)) : scalar.name, .width = scalar.width};
  }

  const reflection::Schema& source_;
  Schema schema_;
};

}  // namespace

bool Table::HasOneCallBuilder() const { return !fields.empty() && fields.size() <= kMostOneCallArguments; }

// The order of every FlatBuffers writer: the widest fields first, so that none needs padding, and from the highest id
// down. A table too large for a one-call builder is written field by field.
std::vector<size_t> Table::WriteOrder() const {
  std::vector<size_t> order(fields.size());
  std::iota(order.begin(), order.end(), size_t{0});
  if (HasOneCallBuilder()) {
    std::ranges::sort(order, std::greater{}, [&](size_t i) { return std::pair(fields[i].Width(), i); });
  }
  return order;
}

Schema ReadSchema(std::string_view binary_schema, const std::string& path) {
  flatbuffers::Verifier verifier(reinterpret_cast<const uint8_t*>(binary_schema.data()), binary_schema.size());
  if (!reflection::VerifySchemaBuffer(verifier)) throw std::runtime_error(path + ": not a binary schema");
  return Reader(*reflection::GetSchema(binary_schema.data()), path).Read();
}

std::string PascalCase(std::string_view name) {
  std::string result;
  bool raise = true;
  for (size_t i = 0; i < name.size(); ++i) {
    const bool separates = name[i] == '_' && i + 1 < name.size();
    if (!separates) result += raise ? static_cast<char>(std::toupper(static_cast<unsigned char>(name[i]))) : name[i];
    raise = separates;
  }
  return result;
}

std::string NamespaceOfFolder(std::string_view folder) {
  const size_t slash = folder.find('/');
  const std::string first = PascalCase(folder.substr(0, slash));
  return slash == std::string_view::npos ? first : first + "." + NamespaceOfFolder(folder.substr(slash + 1));
}

std::string CppName(std::string_view dotted) {
  std::string result;
  for (char c : dotted) result += c == '.' ? std::string("::") : std::string(1, c);
  return result;
}

}  // namespace Codegen
