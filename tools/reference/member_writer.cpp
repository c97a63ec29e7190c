/*
 * Writes the reference line of a field or an overload from two sources: the registry, which knows
 * the described types and defaults, and the C++ declarations, which know parameter names, comments
 * and callback signatures. The constructor indexes both. For each member, WriteDeclared ranks the
 * declarations that could be its own and has the line written from the best. Doubts on the way,
 * such as a declaration that is not found or a name that is lacking, go into `problems_` and do
 * not stop the work.
 */
#include "tools/reference/member_writer.h"

#include <algorithm>
#include <cmath>
#include <tuple>
#include <utility>

#include "platform/base/text.h"
#include "platform/reflect/containers.h"
#include "platform/reflect/type.h"
#include "platform/reflect/type_registry.h"

namespace Reference {
namespace {

using namespace Engine;

// As Clang prints it, which leaves out the default arguments of a string.
std::string CppNameOf(const Type& type) {
  const std::string name = CppTypeName(*type.CppType());
  // The second replacement closes up nested templates, where some compilers print a space between
  // two closing brackets.
  return Text::Replace(Text::Replace(name, CppTypeName(typeid(std::string)), "std::basic_string<char>"), " >", ">");
}

// Null for anything but a list or a map.
const DeclaredType* ElementOf(const DeclaredType& type) {
  // The last part is the only one of a list and the value of a map, so the key type is passed
  // over.
  return type.called || type.parts.empty() ? nullptr : &type.parts.back().type;
}

bool HasCallback(const DeclaredType& type) {
  // A container counts too if its elements are callbacks, at any depth.
  return type.called || std::ranges::any_of(type.parts, HasCallback, &Slot::type);
}

// A class or an enumeration speaks for itself; a number or a text does not.
bool LacksName(const Slot& slot) {
  constexpr std::string_view kBasic[] = {"any", "boolean", "function", "integer", "number", "string", "table"};
  return slot.name.empty() && std::ranges::count(kBasic, slot.type.name) > 0;
}

bool CallbackLacksName(const DeclaredType& type) {
  // A bare "function" that is not marked as called has an unknown signature, so it lacks names by
  // definition.
  return (type.called ? std::ranges::any_of(type.parts, LacksName) : type.name == "function") ||
         std::ranges::any_of(type.parts, CallbackLacksName, &Slot::type);
}

std::string Optional(const std::string& type) {
  // "function(a: integer) -> string" becomes "(function(a: integer) -> string)?", since a bare
  // question mark would seem to belong to the result.
  return type.starts_with("function(") && type.find(" -> ") != std::string::npos ? "(" + type + ")?" : type + "?";
}

// Empty for nil, and for a record that has no text of its own.
std::string Literal(const Value& value, const Type& type) {
  if (value.IsNil()) return {};
  // Enumerations come first because their values are held as numbers, and would otherwise be
  // written as such.
  if (type.enum_names) return type.ShortName() + "." + type.enum_names->NameOf(value.AsInteger());
  if (value.Kind() == ValueKind::String) return '"' + value.ToString() + '"';
  if (value.Kind() == ValueKind::Bool) return value.AsBool() ? "true" : "false";
  if (value.Kind() == ValueKind::Number) {
    // As a float, a default of 0.1f reads 0.1; the double that holds it would show the digits of
    // the rounding error.
    const auto number = static_cast<float>(value.AsNumber());
    return std::isinf(number) ? (number < 0 ? "-math.huge" : "math.huge") : Format("{0}", number);
  }
  const std::string text = value.ToString();
  // An object's text is used only if it starts with a parenthesis: "(1, 2)" of a type Vec2 gives
  // "Vec2(1, 2)". For others the empty result makes CallLine mark the parameter as optional
  // instead.
  return !value.IsObject() ? text : text.starts_with('(') ? type.ShortName() + text : "";
}

std::span<const Parameter> ParametersAfterObject(const Overload& overload) {
  // The first parameter of an overload that is not static is the object itself, which scripts
  // write before the colon.
  return overload.parameters.subspan(overload.is_static ? 0 : 1);
}

}  // namespace

std::string NameOf(const Type& type) {
  // Containers nest, so a list of lists of Item gives "List<List<Item>>".
  if (type.list) return "List<" + NameOf(type.list->ElementType()) + ">";
  if (type.map) return Format("Map<{0}, {1}>", NameOf(type.map->KeyType()), NameOf(type.map->ElementType()));
  return type.ShortName();
}

MemberWriter::MemberWriter(const TypeRegistry& types, std::span<const Declaration> declarations)
    : declarations_(declarations) {
  // This index must be complete before the loop below, whose IsCopy and FindClass look types up in
  // it.
  for (const Type* type : types.All()) {
    if (type->CppType()) classes_[CppNameOf(*type)] = type;
  }
  for (const Declaration& declaration : declarations) {
    bool lent = declaration.lent;
    // Goes from the declared type to its elements and on to theirs. Only the outermost value can
    // be lent, so the flag is used up in the first round.
    for (const DeclaredType* type = declaration.type ? &*declaration.type : nullptr; type; type = ElementOf(*type)) {
      if (IsCopy(*type, std::exchange(lent, false))) copied_.insert(FindClass(*type));
    }
  }
}

// `fit` gives nothing for a declaration that cannot be the member's, and otherwise more the better it fits. One whose
// name or owner is not known comes second to one that has the member's. The best must agree: nothing is guessed.
template <class Fit, class Write>
std::string MemberWriter::WriteDeclared(const Member& member, Fit fit, Write write) {
  // A static class has no C++ type, and its declarations carry the described name instead.
  const std::string owner = member.owner->CppType() ? CppNameOf(*member.owner) : member.owner->Name();
  // Keys compare from left to right: a known name outweighs a known owner, and both outweigh the
  // score. So {true, false, 0} ranks above {false, true, 5}, and the last entry is the best.
  std::map<std::tuple<bool, bool, int>, std::vector<const Declaration*>> ranks;
  for (const Declaration& declaration : declarations_) {
    if ((declaration.name && declaration.name != member.name) || (declaration.owner && declaration.owner != owner))
      continue;
    // A score of 0 still makes a candidate; only an empty optional rules the declaration out.
    if (const std::optional<int> score = fit(declaration))
      ranks[{declaration.name.has_value(), declaration.owner.has_value(), *score}].push_back(&declaration);
  }
  if (ranks.empty()) {
    problems_.insert(member.FullName() + ": its declaration was not found");
    return {};
  }
  const std::vector<const Declaration*>& fitting = ranks.rbegin()->second;
  std::set<std::string> lines;
  // Declarations that give the same line fold into one and raise no problem. If the lines differ,
  // the problem is recorded and the first in sorted order is returned.
  for (const Declaration* declaration : fitting) lines.insert(write(*declaration));
  if (lines.size() > 1) problems_.insert(member.FullName() + ": several declarations fit: " + Text::Join("; ", lines));
  std::string text;
  for (const std::string& line : fitting.front()->comment) text += "-- " + line + "\n";
  return text + *lines.begin();
}

std::string MemberWriter::FieldLine(const Field& field) {
  const auto fit = [&](const Declaration& declaration) -> std::optional<int> {
    if (!declaration.type) return std::nullopt;
    // The score is 1 or 0. A common beginning is enough, since the declared text of a callback
    // goes on with its parameters.
    return Written(*declaration.type).starts_with(NameOf(field.GetType()));
  };
  return WriteDeclared(field, fit, [&](const Declaration& declaration) { return FieldLine(field, declaration); });
}

std::string MemberWriter::CallLine(const Overload& overload) {
  const auto described = ParametersAfterObject(overload);
  const auto fit = [&](const Declaration& declaration) -> std::optional<int> {
    const std::vector<Slot> inputs = Split(declaration).inputs;
    // A declaration with a type is a field. Out parameters do not count here, as the description
    // lists only what a script passes.
    if (declaration.type || inputs.size() != described.size()) return std::nullopt;
    int alike = 0;
    // Tells overloads with equally many parameters apart: for one that takes a number and a
    // string, a declaration with these scores 2, and one with a number and a boolean 1.
    for (size_t i = 0; i < inputs.size(); ++i)
      alike += Written(inputs[i].type).starts_with(NameOf(described[i].type()));
    return alike;
  };
  return WriteDeclared(*overload.method, fit,
                       [&](const Declaration& declaration) { return CallLine(overload, declaration); });
}

std::string MemberWriter::FieldLine(const Field& field, const Declaration& declaration) {
  CheckNames(field, declaration);
  const DeclaredType& type = *declaration.type;
  std::string line = Format("{0}{1}: {2}{3}", field.is_static ? "static " : "", field.name,
                            Written(field.GetType(), type), type.optional ? "?" : "");
  // An event has no setter either, but is not called read-only.
  if (!field.setter && type.name != "Event") line += ", read-only";
  const bool copy = IsCopy(type, declaration.lent);
  // Elements are judged without the lent flag, which speaks of the container only.
  const bool of_copies = ElementOf(type) && IsCopy(*ElementOf(type), false);
  if (copy) line += of_copies ? ", a copy, as are its elements" : ", a copy";
  if (!copy && of_copies) line += ", its elements are copies";
  return line;
}

std::string MemberWriter::CallLine(const Overload& overload, const Declaration& declaration) {
  const Method& method = *overload.method;
  CheckNames(method, declaration);
  const auto [inputs, outputs, rest] = Split(declaration);
  const auto described = ParametersAfterObject(overload);

  std::vector<std::string> parameters;
  for (size_t i = 0; i < described.size(); ++i) {
    const std::string type = Written(described[i].type(), inputs.at(i).type);
    // Defaults belong to the last parameters. With three parameters and two defaults, the second
    // is 2 from the end and takes defaults[0], the third is 1 from the end and takes defaults[1],
    // and the first has none.
    const size_t from_end = described.size() - i;
    const bool has_default = from_end <= overload.defaults.size();
    const std::string literal =
        has_default ? Literal(overload.defaults[overload.defaults.size() - from_end], described[i].type()) : "";
    if (!literal.empty()) {
      parameters.push_back(Format("{0}: {1} = {2}", inputs[i].name, type, literal));
    } else {
      // A default that cannot be written as a literal shows as a question mark, just like a
      // parameter that takes nil.
      parameters.push_back(
          Format("{0}: {1}", inputs[i].name, has_default || described[i].nullable ? Optional(type) : type));
    }
  }
  if (overload.variadic) parameters.push_back("..." + rest);
  // An empty name marks a constructor, which is written as a call of its class and without
  // results.
  if (method.name.empty()) return Format("{0}({1})", method.owner->ShortName(), Text::Join(", ", parameters));

  std::vector<Slot> results = declaration.results;
  // The description names the result, except for a callback, whose signature only the declaration
  // has. Whether it is optional comes from the declaration in both cases.
  if (overload.result && !HasCallback(results.at(0).type))
    results[0].type = {.name = NameOf(overload.result()), .optional = results[0].type.optional};
  // Out parameters follow the result: `bool TryGet(int id, int& count)` gives ":TryGet(id:
  // integer) -> boolean, count: integer".
  results.insert(results.end(), outputs.begin(), outputs.end());
  return Format("{0}{1}({2}){3}", overload.is_static ? "static " : ":", method.name, Text::Join(", ", parameters),
                results.empty() ? "" : " -> " + Written(results));
}

const Type* MemberWriter::FindClass(const DeclaredType& type) const {
  const auto found = classes_.find(type.name);
  // Null means that the name is no registered class, as for basic types and most containers, so
  // callers must test it.
  return found != classes_.end() ? found->second : nullptr;
}

// The rules for out parameters are those of reflect/thunks.h.
MemberWriter::Parameters MemberWriter::Split(const Declaration& declaration) const {
  Parameters parameters;
  for (const Slot& slot : declaration.parameters) {
    const Type* type = FindClass(slot.type);
    // Arguments stand for a variable number of values, so they are no input and only lend their
    // name to the "...". A reference that can be written is an output if it is a basic value,
    // optional or a plain class; other classes and containers remain inputs, which the function
    // changes in place.
    if (slot.type.name == CppTypeName(typeid(Arguments))) {
      parameters.rest = slot.name;
    } else if (slot.writable && (!slot.type.by_value || slot.type.optional || (type && type->is_plain))) {
      parameters.outputs.push_back(slot);
    } else {
      parameters.inputs.push_back(slot);
    }
  }
  return parameters;
}

bool MemberWriter::IsCopy(const DeclaredType& declared, bool lent) const {
  const Type* type = FindClass(declared);
  // A pointer, a handle or a type that shares itself still leads to the original, so changes
  // through it are not lost.
  if (!declared.by_value || declared.shares_itself || (type && type->is_handle)) return false;
  // Without fields there is nothing to lose: a copy of a Tween is as good as the original.
  if (type && type->Fields().empty()) return false;
  // A value that is not lent is a copy. A lent one is a copy only if it is optional or plain, so
  // other classes can be changed through it.
  return !lent || declared.optional || (type && type->is_plain);
}

// The description has the last word, since a class may have a conversion of its own; but it knows no signatures.
std::string MemberWriter::Written(const Type& described, const DeclaredType& declared) const {
  // The declaration is used even for a container that merely holds callbacks, as its elements need
  // their signatures.
  return HasCallback(declared) ? Written(declared) : NameOf(described);
}

std::string MemberWriter::Written(const DeclaredType& type) const {
  if (type.called) {
    return Format("{0}({1}){2}", type.name, Written(type.parts),
                  type.results.empty() ? "" : " -> " + Written(type.results));
  }
  if (!type.parts.empty()) return Format("{0}<{1}>", type.name, Written(type.parts));
  const Type* described = FindClass(type);
  // An unregistered name loses its namespace: "a::Item" gives "Item". Without a colon rfind gives
  // npos, and adding 1 wraps round to 0, which keeps the whole name.
  return described ? NameOf(*described) : type.name.substr(type.name.rfind(':') + 1);
}

std::string MemberWriter::Written(std::span<const Slot> slots) const {
  std::vector<std::string> written;
  for (const Slot& slot : slots) {
    const std::string type = Written(slot.type);
    // The question mark is added here and not by the overload for a single type, so FieldLine can
    // place its own.
    written.push_back((slot.name.empty() ? "" : slot.name + ": ") + (slot.type.optional ? Optional(type) : type));
  }
  return Text::Join(", ", written);
}

// Only records what lacks a name, and the line is written all the same. Since the problems form a
// set, a member that is checked twice is reported once.
void MemberWriter::CheckNames(const Member& member, const Declaration& declaration) {
  const auto report = [&](std::string_view what) {
    problems_.insert(Format("{0}: {1}: {2} has no name", declaration.place, member.FullName(), what));
  };
  const auto [inputs, outputs, rest] = Split(declaration);
  for (const auto& slots : {inputs, outputs}) {
    if (std::ranges::any_of(slots, &std::string::empty, &Slot::name)) report("a parameter");
  }
  // A single result explains itself; only several need names to be told apart.
  if (declaration.results.size() > 1 && std::ranges::any_of(declaration.results, &std::string::empty, &Slot::name))
    report("a result");
  if ((declaration.type && CallbackLacksName(*declaration.type)) ||
      std::ranges::any_of(inputs, CallbackLacksName, &Slot::type)) {
    report("a callback's parameter");
  }
}

}  // namespace Reference
