// Writes a described member as a line of the reference, below its comment. The description says what scripts can call;
// the member's declaration adds the names, the signatures of callbacks, the further results, and what is a copy.
#pragma once

#include <map>
#include <set>
#include <span>
#include <string>
#include <vector>

#include "tools/reference/declarations.h"

namespace Engine {
class Field;
class Member;
class Overload;
class Type;
class TypeRegistry;
}  // namespace Engine

namespace Reference {

// Without namespaces: "List<Vector3>".
std::string NameOf(const Engine::Type& type);

class MemberWriter {
 public:
  MemberWriter(const Engine::TypeRegistry& types, std::span<const Declaration> declarations);

  std::string FieldLine(const Engine::Field& field);
  std::string CallLine(const Engine::Overload& overload);
  // For a member whose declaration has a pattern for its name.
  std::string CallLine(const Engine::Overload& overload, const Declaration& declaration);
  // Whether some member gives it as a copy, by itself or in a list or map.
  bool IsCopied(const Engine::Type& type) const { return copied_.contains(&type); }
  // From now on the C++ class of this name is written as `type`.
  void Substitute(const std::string& cpp_name, const Engine::Type& type) { classes_[cpp_name] = &type; }

  // A line for each member so far that has no declaration, or lacks a name in it.
  const std::set<std::string>& Problems() const { return problems_; }

 private:
  // A declaration's parameters as a script meets them.
  struct Parameters {
    std::vector<Slot> inputs, outputs;
    std::string rest;
  };

  template <class Fit, class Write>
  std::string WriteDeclared(const Engine::Member& member, Fit fit, Write write);

  const Engine::Type* FindClass(const DeclaredType& type) const;
  Parameters Split(const Declaration& declaration) const;
  bool IsCopy(const DeclaredType& type, bool lent) const;

  std::string FieldLine(const Engine::Field& field, const Declaration& declaration);
  std::string Written(const Engine::Type& described, const DeclaredType& declared) const;
  std::string Written(const DeclaredType& type) const;
  std::string Written(std::span<const Slot> slots) const;
  void CheckNames(const Engine::Member& member, const Declaration& declaration);

  std::span<const Declaration> declarations_;
  std::map<std::string, const Engine::Type*> classes_;  // By their C++ names.
  std::set<const Engine::Type*> copied_;
  std::set<std::string> problems_;
};

}  // namespace Reference
