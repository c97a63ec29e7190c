// The schemas of the configuration tables, by name, for code that includes no generated header.
//
// The table Item has the schema rawdata/ItemConf.proto, the row message Item and the file "ItemConf", which holds one
// ItemConf message and nothing else. Every such message has the same four fields:
//
//   1  the foundation rows: a map by key, or in a slice table a list
//   2  by A/B tag, a whole set of rows
//   3  by A/B tag, rows that the store lays over the foundation when it loads the file
//   4  a checksum that nothing reads
//
// Names and numbers bind, misspellings included: scripts read columns by name, and files carry them by number.
#pragma once

#include <string>
#include <string_view>

namespace google::protobuf {
class Descriptor;
}

namespace gen::conf {

inline constexpr int kFoundationField = 1;
inline constexpr int kTagsField = 2;
inline constexpr int kPatchesField = 3;

// The message that the table file of this name holds; null when there is no such table.
const google::protobuf::Descriptor* FindTableSchema(std::string_view file_name);

// The message of one row of a table.
const google::protobuf::Descriptor& RowSchema(const google::protobuf::Descriptor& table);

// Turns a table in protobuf's text format into the bytes of its file, with rows and tags in the order of the text:
//
//   EncodeTable("LayerConf", R"(LayerMap { key: 1 value { id: 1 name: "elements" } })")
//
// An unknown table is an ArgumentError; a mistake in the text is a FormatError that gives its line and column. A key
// that is there twice is logged as a warning.
std::string EncodeTable(std::string_view file_name, const std::string& text);

}  // namespace gen::conf
