/*
 * Presents protobuf messages and the store's row sets to the script engine. A type is built from a
 * schema on first use and kept in a static cache: a Column for each field, gathered in a
 * DescribedMessage, and a DescribedTable for a table's map or list. The public functions pair a
 * shared pointer with such a type. Reads then come back through the getters and the ListAccess and
 * MapAccess overrides, which cast the value's address to the object the type stands for. The types
 * point back at the objects that describe them, so those objects must stay where they were built.
 */
#include "config/store/row_types.h"

#include <deque>
#include <map>

#include <google/protobuf/descriptor.h>
#include <google/protobuf/message.h>

#include "config/schemas/table_schema.h"
#include "platform/base/errors.h"
#include "platform/reflect/convert.h"

namespace gen::conf::conf_loader {
namespace {

namespace pb = google::protobuf;
using Engine::Type;
using Engine::TypeKind;
using Engine::TypeOf;
using Engine::Value;

// Declared ahead because a column of messages needs the type of its submessage, and building that
// type makes columns in turn.
const Type& MessageType(const pb::Descriptor& schema);

template <class T>
const T& ObjectOf(const Value& value, const Type& type) {
  // The cast itself checks nothing, so `T` must be what `type` describes: a message for a row or a
  // repeated column, a RowSet for a table's set.
  return *static_cast<const T*>(value.Address(type));
}

// One field of a message. The list of a repeated one has the address of its message and a type of its own.
class Column final : public Engine::ListAccess {
 public:
  // list_type_ gets the address of this column, so a copied or moved Column would leave its list
  // reading through the old one.
  explicit Column(const pb::FieldDescriptor& field) : field_(field), element_type_(TypeOfElement(field)) {
    list_type_.list = this;
  }

  Engine::Field Describe() const {
    Engine::Field member;
    member.name = field_.name();
    member.type = field_.is_repeated() ? &list_type_ : &element_type_;
    member.data = this;
    // The getter captures nothing: it finds its column through `data` and the type of the message
    // through `owner`. Describe does not set `owner`, so it has to be filled in before the first
    // read.
    member.getter = [](const Engine::Field& described, const Value& self) {
      return static_cast<const Column*>(described.data)->Read(self, ObjectOf<pb::Message>(self, *described.owner));
    };
    return member;
  }

  const Type& ElementType() const override { return element_type_; }

  size_t Count(const Value& list) const override {
    const auto& message = ObjectOf<pb::Message>(list, list_type_);
    return message.GetReflection()->FieldSize(message, &field_);
  }

  Value Get(const Value& list, size_t index) const override {
    const auto& message = ObjectOf<pb::Message>(list, list_type_);
    const pb::Reflection& access = *message.GetReflection();
    const int i = static_cast<int>(index);
    switch (field_.cpp_type()) {
      case pb::FieldDescriptor::CPPTYPE_INT32: return access.GetRepeatedInt32(message, &field_, i);
      case pb::FieldDescriptor::CPPTYPE_FLOAT: return access.GetRepeatedFloat(message, &field_, i);
      case pb::FieldDescriptor::CPPTYPE_STRING:
        // No scratch string is passed, so the reference has to be to the string inside the
        // message, which lasts as long as the message does.
        return Value::Borrow(access.GetRepeatedStringReference(message, &field_, i, nullptr));
      case pb::FieldDescriptor::CPPTYPE_MESSAGE:
        return list.Member(element_type_, &access.GetRepeatedMessage(message, &field_, i));
      default: ThrowUnreadable(field_);
    }
  }

 private:
  [[noreturn]] static void ThrowUnreadable(const pb::FieldDescriptor& field) {
    throw Engine::InvalidOperationError(field.full_name() + " has a type that no table column may have");
  }

  // Runs in the constructor, so a field of a kind without a case, such as int64 or double, throws
  // while the row type is being built, before a row is read. Enums are typed as plain int32
  // numbers.
  static const Type& TypeOfElement(const pb::FieldDescriptor& field) {
    switch (field.cpp_type()) {
      case pb::FieldDescriptor::CPPTYPE_INT32:
      case pb::FieldDescriptor::CPPTYPE_ENUM: return TypeOf<int32_t>();
      case pb::FieldDescriptor::CPPTYPE_FLOAT: return TypeOf<float>();
      case pb::FieldDescriptor::CPPTYPE_BOOL: return TypeOf<bool>();
      case pb::FieldDescriptor::CPPTYPE_STRING: return TypeOf<std::string>();
      case pb::FieldDescriptor::CPPTYPE_MESSAGE: return MessageType(*field.message_type());
      default: ThrowUnreadable(field);
    }
  }

  Value Read(const Value& self, const pb::Message& message) const {
    // The list value has the message's own address, and its type alone says which field it is. Two
    // repeated columns of one row thus differ in type but not in address, and Count and Get cast
    // back to the same message.
    if (field_.is_repeated()) return self.Member(list_type_, &message);
    const pb::Reflection& access = *message.GetReflection();
    switch (field_.cpp_type()) {
      case pb::FieldDescriptor::CPPTYPE_INT32: return access.GetInt32(message, &field_);
      case pb::FieldDescriptor::CPPTYPE_ENUM: return access.GetEnumValue(message, &field_);
      case pb::FieldDescriptor::CPPTYPE_FLOAT: return access.GetFloat(message, &field_);
      case pb::FieldDescriptor::CPPTYPE_BOOL: return access.GetBool(message, &field_);
      case pb::FieldDescriptor::CPPTYPE_STRING:
        return Value::Borrow(access.GetStringReference(message, &field_, nullptr));
      default: ThrowUnreadable(field_);
    }
  }

  const pb::FieldDescriptor& field_;
  const Type& element_type_;
  Type list_type_{TypeKind::List, nullptr};
};

struct DescribedMessage {
  explicit DescribedMessage(const pb::Descriptor& schema) : type(TypeKind::Class, nullptr, schema.full_name()) {
    for (int i = 0; i < schema.field_count(); ++i) type.AddField(columns.emplace_back(*schema.field(i)).Describe());
  }

  Type type;
  // A deque, because emplace_back leaves the earlier elements in place, while a growing vector
  // would move columns that the fields of `type` already point to.
  std::deque<Column> columns;
};

const Type& MessageType(const pb::Descriptor& schema) {
  [[clang::no_destroy]] static std::map<const pb::Descriptor*, std::unique_ptr<DescribedMessage>> described;
  // Building a message may add entries for its submessages, and this reference survives that
  // because a std::map does not move its nodes.
  std::unique_ptr<DescribedMessage>& message = described[&schema];
  // The entry is still null while the constructor runs, so a schema must not contain itself,
  // directly or through another message. If the constructor throws, the entry stays null and the
  // next call tries again.
  if (!message) message = std::make_unique<DescribedMessage>(schema);
  return message->type;
}

// The row sets of one table, which are maps or lists as its shape says.
class DescribedTable final : public Engine::ListAccess, public Engine::MapAccess {
 public:
  explicit DescribedTable(const TableInfo& table)
      : by_text_(table.shape == TableShape::StringMap),
        row_type_(MessageType(RowSchema(*FindTableSchema(table.file_name)))),
        set_type_(table.IsMap() ? TypeKind::Map : TypeKind::List, nullptr) {
    if (table.IsMap()) {
      set_type_.map = this;
    } else {
      set_type_.list = this;
    }
  }

  // Builds a table's description on the first request and returns the same object from then on, so
  // a table has one set type, which the values made from it share.
  static const DescribedTable& Of(const TableInfo& table) {
    [[clang::no_destroy]] static std::array<std::unique_ptr<DescribedTable>, kCatalogue.size()> described;
    std::unique_ptr<DescribedTable>& entry = described[IndexOf(table.id)];
    if (!entry) entry = std::make_unique<DescribedTable>(table);
    return *entry;
  }

  const Type& SetType() const { return set_type_; }
  Value Wrap(AnyRow row) const { return Share(row_type_, std::move(row)); }
  Value Wrap(RowSetPtr rows) const { return Share(set_type_, std::move(rows)); }

  const Type& KeyType() const override { return by_text_ ? TypeOf<std::string>() : TypeOf<int32_t>(); }
  const Type& ElementType() const override { return row_type_; }
  size_t Count(const Value& set) const override { return Rows(set).Count(); }
  // The row gets its own share of ownership, so it can outlive the set it was taken from.
  Value Get(const Value& set, size_t index) const override { return Wrap(Rows(set).Rows()[index]); }

  std::vector<Value> Keys(const Value& set) const override {
    std::vector<Value> keys(Count(set));
    for (size_t i = 0; i < keys.size(); ++i) keys[i] = KeyValue(Rows(set).Keys(), i);
    return keys;
  }

  // The table's shape decides whether the key is read as text or as int32. A missing key gives
  // nullopt, not a nil value.
  std::optional<Value> Find(const Value& set, const Value& key) const override {
    const AnyRow* row = by_text_ ? Rows(set).Find(key.AsString()) : Rows(set).Find(Engine::FromValue<int32_t>(key));
    if (!row) return std::nullopt;
    return Wrap(*row);
  }

 private:
  static Value Share(const Type& type, std::shared_ptr<const void> object) {
    // Read before the move below: arguments are evaluated in no fixed order, so calling get()
    // beside std::move(object) could see an emptied pointer.
    const void* address = object.get();
    return address ? Value::Shared(type, address, std::move(object)) : Value();
  }

  const RowSet& Rows(const Value& set) const { return ObjectOf<RowSet>(set, set_type_); }

  const bool by_text_;
  const Type& row_type_;
  Type set_type_;
};

struct DescribedKeyList final : Engine::ListAccess {
  DescribedKeyList() { type.list = this; }

  // Typed as Value because one description serves the key lists of all tables, whether they hold
  // numbers or texts.
  const Type& ElementType() const override { return TypeOf<Value>(); }
  size_t Count(const Value& list) const override { return ObjectOf<KeyList>(list, type).Count(); }
  Value Get(const Value& list, size_t index) const override { return KeyValue(ObjectOf<KeyList>(list, type), index); }

  Type type{TypeKind::List, nullptr};
};

}  // namespace

Value RowValue(const TableInfo& table, AnyRow row) { return DescribedTable::Of(table).Wrap(std::move(row)); }

Value RowSetValue(const TableInfo& table, RowSetPtr rows) { return DescribedTable::Of(table).Wrap(std::move(rows)); }

const Type& RowSetType(const TableInfo& table) { return DescribedTable::Of(table).SetType(); }

Value KeyListValue(std::shared_ptr<const KeyList> keys) {
  [[clang::no_destroy]] static const DescribedKeyList described;
  const KeyList* address = keys.get();
  return Value::Shared(described.type, address, std::move(keys));
}

Value KeyValue(const KeyList& keys, size_t position) {
  // The first list that is not empty decides. With numbers {10, 20, 30} position 2 gives 30; with
  // both lists empty it gives 2. The position is not checked, so it must be below the count.
  if (!keys.numbers.empty()) return keys.numbers[position];
  if (!keys.texts.empty()) return keys.texts[position];
  return position;
}

}  // namespace gen::conf::conf_loader
