/*
 * Compiles small FlatBuffers declarations in memory and checks what ReadSchema makes of them. Read
 * turns the text into the binary schema that ReadSchema takes, so a case needs nothing but its
 * declarations. The tests cover property names, the order in which a table's fields are written,
 * and the schemas refused with a std::runtime_error.
 */
#include "tools/codegen/schema.h"

#include <flatbuffers/idl.h>
#include <gmock/gmock.h>

namespace Codegen {
namespace {

using testing::HasSubstr;
using testing::ThrowsMessage;

Schema Read(const std::string& declarations) {
  flatbuffers::IDLOptions options;
  options.project_root = "/root";
  flatbuffers::Parser parser(options);
  EXPECT_TRUE(parser.Parse(("namespace a.b;" + declarations).c_str(), nullptr, "/root/folder/x.fbs")) << parser.error_;
  // Serialize fills parser.builder_ with the binary schema, so it has to run before the buffer is
  // handed to ReadSchema.
  parser.Serialize();
  return ReadSchema({reinterpret_cast<const char*>(parser.builder_.GetBufferPointer()), parser.builder_.GetSize()},
                    "folder/x");
}

TEST(Schema, PropertiesAreNamedAsTheScriptsExpect) {
  const std::pair<const char*, const char*> kCases[] = {
      {"api_version", "ApiVersion"},       {"playerId", "PlayerId"},         {"levelid", "Levelid"},
      {"book_states_1", "BookStates1"},    {"win_streak_3x", "WinStreak3x"}, {"modified_", "Modified_"},
      {"RegisteredDays", "RegisteredDays"}};
  for (const auto& [field, property] : kCases) EXPECT_EQ(PascalCase(field), property);
}

TEST(Schema, FieldsAreWrittenWidestFirstThenFromTheHighestId) {
  const Table table = Read("table T { a:bool; b:int; gone:int (deprecated); c:double; d:short; e:[ubyte]; }").tables[0];
  // Ids follow the declarations from 0. The double c (3) goes first, then the four-byte e (5) and
  // b (1), the higher id leading, then d (4) and a (0). The deprecated field, id 2, is left out.
  std::vector<int> ids;
  for (size_t i : table.WriteOrder()) ids.push_back(table.fields[i].id);
  EXPECT_THAT(ids, testing::ElementsAre(3, 5, 1, 4, 0));
}

TEST(Schema, WhatTheRuntimeCannotHonourIsRefused) {
  const std::pair<const char*, const char*> kCases[] = {
      {"struct S { x:int; }", "S: structs"},
      {"table A {} union U { A } table T { u:U; }", "U: unions"},
      {"table T { s:string (required); }", "T.s: required"},
      {"table T { x:int = null; }", "T.x: optional"},
      {"table T { flags:[bool]; }", "T.flags: vectors of"},
      {"table T {} root_type T; file_identifier \"ABCD\";", "file identifiers"}};
  for (const auto& [schema, message] : kCases) {
    EXPECT_THAT([&] { Read(schema); }, ThrowsMessage<std::runtime_error>(HasSubstr(message)));
  }
  // Declarations as plain text are not a binary schema and must be refused too.
  EXPECT_THROW(ReadSchema("table T { x:int; }", "folder/x"), std::runtime_error);
}

}  // namespace
}  // namespace Codegen
