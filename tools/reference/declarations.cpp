/*
 * Turns the JSON list of C++ declarations into Declaration values. ReadDeclarations goes through
 * the members, and ReadSlots and ReadType call each other to follow types that are nested in
 * containers and callbacks. Flags and lists that are absent take their defaults, while an absent
 * place, or a slot or type without its name, raises an error.
 */
#include "tools/reference/declarations.h"

#include "platform/base/files.h"
#include "platform/base/json.h"

namespace Reference {
namespace {

using namespace Engine;

// Declared ahead because a slot has a type, and a type has slots.
DeclaredType ReadType(const Json& type);

std::vector<Slot> ReadSlots(const Json& holder, std::string_view name) {
  std::vector<Slot> slots;
  // An absent list and an empty one give the same result.
  if (const Json* list = FindMember(holder, name)) {
    for (const Json& slot : *list)
      slots.push_back({slot.at("name"), ReadType(slot.at("type")), slot.value("writable", false)});
  }
  return slots;
}

DeclaredType ReadType(const Json& type) {
  return {.name = type.at("name"),
          .parts = ReadSlots(type, "parts"),
          .results = ReadSlots(type, "results"),
          .called = type.value("called", false),
          .optional = type.value("optional", false),
          .by_value = type.value("by_value", false),
          .shares_itself = type.value("shares_itself", false)};
}

}  // namespace

std::vector<Declaration> ReadDeclarations(const std::string& path) {
  std::vector<Declaration> declarations;
  for (const Json& member : ParseJson(Files::Read(path), path)) {
    // A member without a type is a function, and the empty optional is what tells the two apart
    // later on.
    const Json* type = FindMember(member, "type");
    // An owner or name that is absent stays distinct from an empty one: absent means unknown,
    // whereas an empty name means a constructor.
    declarations.push_back({.owner = OptionalMember<std::string>(member, "owner"),
                            .name = OptionalMember<std::string>(member, "name"),
                            .place = member.at("place"),
                            .comment = member.value("comment", std::vector<std::string>()),
                            .type = type ? std::optional(ReadType(*type)) : std::nullopt,
                            .lent = member.value("lent", false),
                            .parameters = ReadSlots(member, "parameters"),
                            .results = ReadSlots(member, "results")});
  }
  return declarations;
}

}  // namespace Reference
