// What the generator knows of one .fbs file, read from the binary schema that flatc makes of it.
#pragma once

#include <optional>
#include <set>
#include <string>
#include <string_view>
#include <vector>

namespace Codegen {

using Comment = std::vector<std::string>;

// The type of a field, or of the elements of a vector field.
struct Type {
  enum class Kind { Scalar, String, Table };

  Kind kind = Kind::Scalar;
  // The qualified C++ name of a scalar, an enumeration or a table's accessor.
  std::string name;
  // The bytes that a value takes in its table or vector.
  int width = 4;
};

struct Field {
  std::string name;
  std::string property;
  int id = 0;
  Type type;
  bool is_vector = false;
  // A C++ expression of the field's type; scalars only.
  std::string default_value;
  Comment comment;

  bool IsScalar() const { return !is_vector && type.kind == Type::Kind::Scalar; }
  int Width() const { return is_vector ? 4 : type.width; }
};

struct Table {
  std::string name;
  // In id order, without the deprecated ones.
  std::vector<Field> fields;
  bool is_root = false;
  // The attributes of formats/runtime/attributes.fbs.
  bool is_open_to_scripts = false;
  bool is_polymorphic = false;
  Comment comment;

  // Whether there is a `CreateX` that takes every field.
  bool HasOneCallBuilder() const;
  // Positions in `fields`, in the order in which they are added to a table under construction.
  std::vector<size_t> WriteOrder() const;
};

struct Enum {
  struct Member {
    std::string name;
    int64_t value;
  };

  std::string name;
  std::string underlying_type;
  std::vector<Member> members;
  Comment comment;
};

struct Schema {
  // As it is included, without the extension: "formats/messages/team".
  std::string path;
  // With dots, as in the schema: "gen.fbs".
  std::string name_space;
  // The paths of the other schemas whose types the fields use.
  std::set<std::string> dependencies;
  std::vector<Enum> enums;
  std::vector<Table> tables;
};

// The declarations that the file `path`.fbs makes itself. Throws std::runtime_error for damaged bytes, and for what
// the runtime cannot honour (structs, unions, required fields and the like) rather than generating wrong code.
Schema ReadSchema(std::string_view binary_schema, const std::string& path);

// "book_states_1" gives "BookStates1", and "modified_" gives "Modified_".
std::string PascalCase(std::string_view name);
// The folder "formats/save" gives "Formats.Save".
std::string NamespaceOfFolder(std::string_view folder);
// "gen.fbs.Vec2" gives "gen::fbs::Vec2".
std::string CppName(std::string_view dotted);

}  // namespace Codegen
