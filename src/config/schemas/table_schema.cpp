#include "config/schemas/table_schema.h"

#include <memory>
#include <set>

#include <google/protobuf/descriptor.h>
#include <google/protobuf/descriptor.pb.h>
#include <google/protobuf/dynamic_message.h>
#include <google/protobuf/io/tokenizer.h>
#include <google/protobuf/text_format.h>

#include "platform/base/errors.h"
#include "platform/base/format.h"
#include "platform/base/log.h"

namespace gen::conf {
namespace {

namespace pb = google::protobuf;

// Copies a schema with every map turned into a plain list of its entries, which is the same in text and on the wire
// but keeps its order.
void CopyWithoutMaps(const pb::FileDescriptor& file, pb::DescriptorPool& pool) {
  for (int i = 0; i < file.dependency_count(); ++i) CopyWithoutMaps(*file.dependency(i), pool);
  pb::FileDescriptorProto copy;
  file.CopyTo(&copy);
  for (pb::DescriptorProto& message : *copy.mutable_message_type()) {
    for (pb::DescriptorProto& nested : *message.mutable_nested_type()) nested.clear_options();
  }
  pool.BuildFile(copy);
}

// A reader takes the last of two rows with the same key, so the first was written for nothing.
void WarnOfRepeatedKeys(std::string_view file_name, const pb::Message& message, const pb::Descriptor& schema) {
  const pb::Reflection& reflection = *message.GetReflection();
  for (int i = 0; i < schema.field_count(); ++i) {
    if (!schema.field(i)->is_map()) continue;
    const pb::FieldDescriptor& entries = *message.GetDescriptor()->field(i);
    const pb::FieldDescriptor& key = *entries.message_type()->field(0);
    const pb::FieldDescriptor& value = *entries.message_type()->field(1);
    std::set<std::string> seen;
    for (int row = 0; row < reflection.FieldSize(message, &entries); ++row) {
      const pb::Message& entry = reflection.GetRepeatedMessage(message, &entries, row);
      std::string text;
      pb::TextFormat::PrintFieldValueToString(entry, &key, -1, &text);
      if (!seen.insert(text).second) {
        Engine::Log::Warning(
            Engine::Format("{0}: {1} has the key {2} twice, and the last row wins", file_name, entries.name(), text));
      }
      if (value.message_type()) {
        WarnOfRepeatedKeys(file_name, entry.GetReflection()->GetMessage(entry, &value),
                           *schema.field(i)->message_type()->map_value()->message_type());
      }
    }
  }
}

struct FirstError : pb::io::ErrorCollector {
  void AddError(int line, pb::io::ColumnNumber column, const std::string& message) override {
    if (text.empty()) text = Engine::Format("{0}:{1}: {2}", line + 1, column + 1, message);
  }

  std::string text;
};

}  // namespace

const pb::Descriptor* FindTableSchema(std::string_view file_name) {
  const pb::Descriptor* message =
      pb::DescriptorPool::generated_pool()->FindMessageTypeByName("rawdata." + std::string(file_name));
  // Going by the name alone would take the row message BigMapMergePathConf for a table.
  return message && message->FindFieldByName("MD5") ? message : nullptr;
}

const pb::Descriptor& RowSchema(const pb::Descriptor& table) {
  const pb::FieldDescriptor& rows = *table.FindFieldByNumber(kFoundationField);
  return *(rows.is_map() ? rows.message_type()->map_value()->message_type() : rows.message_type());
}

std::string EncodeTable(std::string_view file_name, const std::string& text) {
  const pb::Descriptor* schema = FindTableSchema(file_name);
  if (!schema) throw Engine::ArgumentError(Engine::Format("There is no configuration table named {0}", file_name));

  pb::DescriptorPool pool;
  CopyWithoutMaps(*schema->file(), pool);
  pb::DynamicMessageFactory factory(&pool);
  const std::unique_ptr<pb::Message> table(
      factory.GetPrototype(pool.FindMessageTypeByName(schema->full_name()))->New());

  FirstError error;
  pb::TextFormat::Parser parser;
  parser.RecordErrorsTo(&error);
  if (!parser.ParseFromString(text, table.get())) {
    throw Engine::FormatError(Engine::Format("{0}:{1}", file_name, error.text));
  }
  // The text format lets through strings that no reader of the file would accept.
  std::string bytes = table->SerializeAsString();
  if (!table->ParseFromString(bytes)) throw Engine::FormatError(Engine::Format("{0}: a text is not UTF-8", file_name));
  WarnOfRepeatedKeys(file_name, *table, *schema);
  return bytes;
}

}  // namespace gen::conf
