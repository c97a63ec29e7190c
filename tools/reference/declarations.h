// What the C++ declarations say of the described members and the descriptions do not keep, as declarations.py reads it.
#pragma once

#include <optional>
#include <string>
#include <vector>

namespace Reference {

struct Slot;

struct DeclaredType {
  std::string name;           // As scripts say it; of a class or an enumeration, as C++ does.
  std::vector<Slot> parts;    // What a container holds, or a callback is called with.
  std::vector<Slot> results;  // Of a callback.
  bool called = false;        // A callback or an event.
  bool optional = false;
  bool by_value = false;  // A class or a container itself, not a pointer of some kind.
  bool shares_itself = false;
};

// A parameter or a result.
struct Slot {
  std::string name;  // Empty if it has none.
  DeclaredType type;
  bool writable = false;  // A reference that is not const.
};

// A field or property, which has a type, or else a function. An owner or a name that is computed is not known.
struct Declaration {
  std::optional<std::string> owner;  // The C++ name of a class; the described name of a static class.
  std::optional<std::string> name;   // Empty for a constructor.
  std::string place;
  std::vector<std::string> comment;  // Its lines.
  std::optional<DeclaredType> type;
  bool lent = false;             // Reading it gives a reference that is not const.
  std::vector<Slot> parameters;  // Without the object.
  std::vector<Slot> results;
};

std::vector<Declaration> ReadDeclarations(const std::string& path);

}  // namespace Reference
