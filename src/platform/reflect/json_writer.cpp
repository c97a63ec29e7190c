/*
 * Turns Values into JSON by recursion. Write picks the form by the kind of the value, and tables,
 * maps, lists and records call it again one level deeper for their contents. The depth passed
 * along is what stops a value that contains itself.
 */
#include "platform/reflect/json_writer.h"

#include "platform/base/errors.h"
#include "platform/base/format.h"
#include "platform/base/json.h"
#include "platform/reflect/containers.h"
#include "platform/reflect/table.h"
#include "platform/reflect/type.h"

namespace Engine {
namespace {

Json Write(const Value& value, int depth);

void AddMember(Json& object, const std::string& name, const Value& value, int depth) {
  // Different keys can have the same text, and the caller's object may already hold the name;
  // either throws instead of overwriting.
  if (object.contains(name)) throw ArgumentError(Format("The JSON object has a member \"{0}\" already", name));
  object[name] = Write(value, depth + 1);
}

void AddEntries(const Table& table, Json& object, int depth) {
  for (const auto& [key, value] : table.Entries()) AddMember(object, key.ToString(), value, depth);
}

Json WriteObject(const Value& object, int depth) {
  const Type& type = *object.GetType();
  Json json = type.list ? Json::array() : Json::object();
  if (type.list) {
    for (size_t i = 0; i < type.list->Count(object); ++i) json.push_back(Write(type.list->Get(object, i), depth + 1));
  } else if (type.map) {
    for (const Value& key : type.map->Keys(object))
      AddMember(json, key.ToString(), *type.map->Find(object, key), depth);
  } else {
    for (const Field* field : type.Fields()) {
      // Events are left out, as are fields that are not stored.
      if (field->IsStored() && !field->GetType().event) AddMember(json, field->name, field->Get(object), depth);
    }
  }
  return json;
}

Json Write(const Value& value, int depth) {
  if (depth >= kMaxJsonDepth) throw ArgumentError("The value contains itself, or is nested too deeply for JSON");
  switch (value.Kind()) {
    case ValueKind::Nil: return nullptr;
    case ValueKind::Bool: return value.AsBool();
    case ValueKind::Integer: return value.AsInteger();
    case ValueKind::Number: return value.AsNumber();
    case ValueKind::String: return std::string(value.AsString());
    case ValueKind::Struct:
    // A destroyed object is written as null.
    case ValueKind::Object: return value.IsDestroyed() ? Json() : WriteObject(value, depth);
    // A table becomes an object even when its keys are 1, 2, 3.
    case ValueKind::Table: {
      Json object = Json::object();
      AddEntries(*value.AsTable(), object, depth);
      return object;
    }
    case ValueKind::Function: break;
  }
  throw ArgumentError("A function has no JSON form");
}

}  // namespace

// If an entry throws, those added before it stay in the object.
void AddToJsonObject(const Table& table, Json& object) { AddEntries(table, object, 0); }

}  // namespace Engine
