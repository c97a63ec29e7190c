// Fills described objects from JSON, by field name. Content files are read through this.
//
//   enumeration     a member's name, "A|B" for flags, or a number
//   record, struct  an object with some of its fields; an array of its constructor's arguments, or else of its fields
//                   in order; a string, when it has a static Parse
//   list, map       an array; an object
//   null            nil
//
// A wrong value or an unknown field is a FormatError that says where: "Colors.Pressed: ...".
#pragma once

#include <optional>
#include <string_view>

#include "platform/base/json_fwd.h"
#include "platform/reflect/type.h"

namespace Engine {

class JsonReader {
 public:
  virtual ~JsonReader() = default;

  Value Read(const Json& json, const Type& type);
  // Sets the fields in the order of their description, however they are written. Those that the JSON object does not
  // name keep their values.
  void ReadInto(const Json& json, const Value& object);

 protected:
  // For what only the caller can resolve, such as the location of an asset. Nothing leaves the value to the rules
  // above.
  virtual std::optional<Value> ReadReference(const Json& json, const Type& type);
  virtual void ReadEvent(const Json& json, const Value& event);

 private:
  void Assign(const Json& json, const Value& object, const Field& field);
  Value ReadList(const Json& json, const Type& type);
  Value ReadMap(const Json& json, const Type& type);
  Value ReadRecord(const Json& json, const Type& type);
  Value ReadPositional(const Json& json, const Type& type);
};

[[noreturn]] void RethrowAt(std::string_view place);

// Runs `read`, and turns its error into a FormatError that begins with `place`.
template <class Read>
decltype(auto) ReadAt(std::string_view place, Read&& read) {
  try {
    return read();
  } catch (const std::exception&) {
    RethrowAt(place);
  }
}

}  // namespace Engine
