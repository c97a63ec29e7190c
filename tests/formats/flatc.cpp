/*
 * Turns JSON into FlatBuffers bytes and back with flatc's own parser, and makes sample data from
 * the schemas. One parser holds the combined schemas for the whole process, and the table to work
 * on is selected in it before each conversion. The samples are built by walking a table's
 * definition recursively, with a running number that makes neighbouring values differ.
 */
#include "tests/formats/flatc.h"

#include <filesystem>
#include <stdexcept>

#include <flatbuffers/idl.h>

#include "tests/support/paths.h"

namespace Testing::Flatc {
namespace {

class Schemas : public flatbuffers::Parser {
 public:
  Schemas() {
    // Strict JSON quotes the field names, so the JSON library can parse the text. Enums are
    // written as numbers, which also works for values that are no member.
    opts.strict_json = true;
    opts.output_enum_identifiers = false;
    const std::string root = SourcePath("src");
    std::string includes;
    // The schemas are joined by parsing a made-up source that includes each .fbs file, with paths
    // relative to `root`, the one include directory.
    for (const auto& entry : std::filesystem::recursive_directory_iterator(root + "/formats")) {
      if (entry.path().extension() != ".fbs") continue;
      includes += "include \"" + entry.path().lexically_relative(root).string() + "\";";
    }
    const char* paths[] = {root.c_str(), nullptr};
    if (!Parse(includes.c_str(), paths)) throw std::runtime_error(error_);
  }
};

Schemas& AllSchemas() {
  // Parsing happens once, on the first call, and later calls share the result.
  static Schemas schemas;
  return schemas;
}

flatbuffers::Parser& ParserFor(std::string_view table) {
  const std::string name = (table.starts_with("gen.fbs.") ? "" : "gen.fbs.") + std::string(table);
  // The root type is state of the shared parser, so the result is good for one table until the
  // next call selects another.
  if (!AllSchemas().SetRootType(name.c_str())) throw std::runtime_error("no table " + name);
  return AllSchemas();
}

struct Sampler {
  Json Value(const flatbuffers::Type& type) {
    using namespace flatbuffers;
    const BaseType base = type.base_type;
    // Nested tables are filled in completely, so a table that contained itself would recurse
    // without end.
    if (base == BASE_TYPE_STRUCT) return Table(*type.struct_def);
    if (base == BASE_TYPE_VECTOR) {
      Json elements = Json::array();
      for (int i = 0; i < vector_length; ++i) elements.push_back(Value(type.VectorType()));
      return elements;
    }
    const int64_t n = 1 + ++serial % 100;
    if (base == BASE_TYPE_STRING) return "文" + std::to_string(serial);
    if (IsBool(base)) return true;
    if (IsFloat(base)) return static_cast<double>(n) + 0.25;
    // Near the end of the type's range, where a wrong width or sign shows.
    const uint64_t most = ~uint64_t{0} >> (64 - 8 * SizeOf(base));
    // For one byte `most` is 255 and `n` runs from 1 to 100, so unsigned values lie between 155
    // and 254, and signed ones between -126 and -27.
    return IsUnsigned(base) ? Json(most - n) : Json(n - static_cast<int64_t>(most / 2));
  }

  Json Table(const flatbuffers::StructDef& table) {
    Json object = Json::object();
    for (const auto* field : table.fields.vec) {
      if (!field->deprecated) object[field->name] = Value(field->value.type);
    }
    return object;
  }

  int vector_length;
  int serial = 0;
};

}  // namespace

std::vector<std::string> TableNames() {
  std::vector<std::string> names;
  for (const auto& [name, table] : AllSchemas().structs_.dict) names.push_back(name);
  return names;
}

std::string ToBinary(std::string_view table, const Json& json) {
  flatbuffers::Parser& parser = ParserFor(table);
  if (!parser.ParseJson(json.dump().c_str())) throw std::runtime_error(parser.error_);
  // The result is a copy, since the parser's builder is used again by the next conversion.
  return {reinterpret_cast<const char*>(parser.builder_.GetBufferPointer()), parser.builder_.GetSize()};
}

Json ToJson(std::string_view table, const std::string& bytes) {
  std::string text;
  if (!flatbuffers::GenerateText(ParserFor(table), bytes.data(), &text)) throw std::runtime_error("flatc refuses it");
  return Json::parse(text);
}

Json FullSample(std::string_view table, int vector_length) {
  return Sampler{vector_length}.Table(*ParserFor(table).root_struct_def_);
}

}  // namespace Testing::Flatc
