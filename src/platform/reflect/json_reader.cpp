/*
 * Builds Values from JSON, led by the described type and not by the shape of the JSON alone. Read
 * offers each value that is not null to ReadReference first, then picks a reader by the kind of
 * the type. Records go through ReadInto and Assign, which call Read again for the fields, so
 * nesting is handled by recursion. On the way out of an error, ReadAt puts the place in front of
 * the message at each level it guards.
 */
#include "platform/reflect/json_reader.h"

#include <algorithm>

#include "platform/base/errors.h"
#include "platform/base/json.h"
#include "platform/base/numbers.h"
#include "platform/base/text.h"
#include "platform/reflect/convert.h"

namespace Engine {
namespace {

[[noreturn]] void ThrowExpected(const Json& json, std::string_view expected) {
  throw FormatError(Format("expected {0}, got {1}", expected, Text::Left(DumpJson(json), 40)));
}

Value ReadScalar(const Json& json) {
  if (json.is_boolean()) return json.get<bool>();
  // The order of the tests matters: is_number_integer also holds for unsigned numbers, and
  // is_number for integers of both sorts. Tested later, a large unsigned number would be squeezed
  // into int64_t.
  if (json.is_number_unsigned()) return json.get<uint64_t>();
  if (json.is_number_integer()) return json.get<int64_t>();
  if (json.is_number()) return json.get<double>();
  if (json.is_string()) return json.get<std::string>();
  ThrowExpected(json, "a number, a string or a boolean");
}

// Names are combined bit by bit: with A = 1 and B = 4, "A | B" gives 5.
Value ReadEnum(const Json& json, const Type& type) {
  if (!json.is_string()) return ReadScalar(json);
  int64_t flags = 0;
  for (const std::string& name : Text::Split(json.get<std::string>(), "|")) {
    flags |= Detail::EnumValue(Text::Trim(name), type);
  }
  return flags;
}

// JSON keys are text, so a map with integer keys needs "12" parsed into 12.
Value ReadKey(const std::string& key, const Type& type) {
  return type.Kind() == TypeKind::Integer ? Value(Parse<int64_t>(key)) : Value(key);
}

const Field& FieldOf(const Value& object, std::string_view name) {
  const Field* field = object.GetType()->FindField(name);
  if (!field || field->is_static) throw FormatError(Format("{0} has no field '{1}'", object.Describe(), name));
  return *field;
}

// Goes by the number of arguments alone and returns the first match. With 4 parameters and 1
// default, 3 or 4 arguments will do.
const Overload* ConstructorTaking(const Type& type, size_t count) {
  for (const Overload& constructor : type.Constructors().overloads) {
    const size_t most = constructor.parameters.size();
    if (count <= most && count + constructor.defaults.size() >= most) return &constructor;
  }
  return nullptr;
}

}  // namespace

// Call it only from within a handler. Whatever the kind of the error was, it becomes a
// FormatError.
void RethrowAt(std::string_view place) {
  throw FormatError(Format("{0}: {1}", place, ErrorMessage(std::current_exception())));
}

std::optional<Value> JsonReader::ReadReference(const Json&, const Type&) { return std::nullopt; }

void JsonReader::ReadEvent(const Json&, const Value&) { throw FormatError("listeners belong in scene files"); }

Value JsonReader::Read(const Json& json, const Type& type) {
  if (json.is_null()) return {};
  if (auto reference = ReadReference(json, type)) return *reference;
  switch (type.Kind()) {
    case TypeKind::Enum: return ReadEnum(json, type);
    case TypeKind::List: return ReadList(json, type);
    case TypeKind::Map: return ReadMap(json, type);
    case TypeKind::Class: return ReadRecord(json, type);
    default: return ReadScalar(json);
  }
}

void JsonReader::ReadInto(const Json& json, const Value& object) {
  if (!json.is_object()) ThrowExpected(json, "an object with fields of " + object.Describe());
  // Every name is looked up before the first assignment, so an unknown field throws while the
  // object is still unchanged.
  std::vector<std::pair<const Field*, const Json*>> members;
  for (const auto& [name, member] : json.items()) members.emplace_back(&FieldOf(object, name), &member);
  const std::vector<const Field*>& described = object.GetType()->Fields();
  std::ranges::sort(members, {}, [&](const auto& member) { return std::ranges::find(described, member.first); });
  for (const auto& [field, member] : members) Assign(*member, object, *field);
}

void JsonReader::Assign(const Json& json, const Value& object, const Field& field) {
  ReadAt(field.name, [&] {
    const Type& type = field.GetType();
    // An event is not assigned; the reader is handed the one that the object already has.
    if (type.event) return ReadEvent(json, field.Get(object));
    // A record that is part of the object is changed, not replaced, so that its other fields keep their defaults.
    if (json.is_object() && type.Kind() == TypeKind::Class && (field.in_place || type.is_plain)) {
      // ReadReference is not asked about such an object. If the field is nil there is nothing to
      // change, and a new record is read below.
      if (const Value current = field.Get(object); !current.IsNil()) {
        ReadInto(json, current);
        // Without in_place the changes were made to a value that Get handed out, so it has to be
        // stored back.
        if (!field.in_place) field.Set(object, current);
        return;
      }
    }
    field.Set(object, Read(json, type));
  });
}

Value JsonReader::ReadList(const Json& json, const Type& type) {
  if (!json.is_array()) ThrowExpected(json, "an array");
  const Value list = type.Create();
  for (size_t i = 0; i < json.size(); ++i) {
    ReadAt(Format("[{0}]", i), [&] { type.list->Append(list, Read(json[i], type.list->ElementType())); });
  }
  return list;
}

Value JsonReader::ReadMap(const Json& json, const Type& type) {
  if (!json.is_object()) ThrowExpected(json, "an object");
  const Value map = type.Create();
  for (const auto& [key, element] : json.items()) {
    ReadAt(key, [&] { type.map->Set(map, ReadKey(key, type.map->KeyType()), Read(element, type.map->ElementType())); });
  }
  return map;
}

Value JsonReader::ReadRecord(const Json& json, const Type& type) {
  // A handle cannot be built from JSON, so only ReadReference can supply one.
  if (type.is_handle) ThrowExpected(json, "the path of a " + type.Name());
  if (json.is_array()) return ReadPositional(json, type);
  if (const Method* parse = type.FindMethod("Parse"); parse && json.is_string()) return parse->Call({ReadScalar(json)});
  if (!json.is_object()) ThrowExpected(json, type.Name());
  const Value record = type.Create();
  ReadInto(json, record);
  return record;
}

Value JsonReader::ReadPositional(const Json& json, const Type& type) {
  // A record that is made from one list is written as that list.
  const Overload* sole = ConstructorTaking(type, 1);
  // Here [1, 2, 3] is one argument, a list of three, and not three arguments.
  if (sole && sole->parameters.size() == 1 && sole->parameters[0].type().list) {
    return type.Constructors().Call({ReadList(json, sole->parameters[0].type())});
  }
  if (const Overload* constructor = ConstructorTaking(type, json.size())) {
    std::vector<Value> arguments;
    for (size_t i = 0; i < json.size(); ++i) arguments.push_back(Read(json[i], constructor->parameters[i].type()));
    FirstResult made;
    // Invoke chooses among all constructors again, by fit; the one found above only told which
    // types to read.
    type.Constructors().Invoke(ArgumentList(arguments), &made);
    return made.value;
  }
  const Value record = type.Create();
  size_t next = 0;
  for (const Field* field : type.Fields()) {
    if (field->IsStored() && next < json.size()) Assign(json[next++], record, *field);
  }
  // Values are left over only when the stored fields have run out, so `next` is then the number of
  // those fields. Too few values are fine: the remaining fields stay as Create left them.
  if (next < json.size()) ThrowExpected(json, Format("at most {0} values for {1}", next, type));
  return record;
}

}  // namespace Engine
