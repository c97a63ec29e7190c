/*
 * Indexes described types for lookup by C++ type, by full dotted name and by the last part of the
 * name. Describing functions reach the registry through Include, and what they define or publish
 * enters the indexes in Publish, which refuses duplicates. The index by C++ type is shared by the
 * whole process, while the name maps belong to one TypeRegistry. Types builds the common registry
 * on first use.
 */
#include "platform/reflect/type_registry.h"

#include <algorithm>
#include <unordered_map>

#include "platform/base/errors.h"
#include "platform/reflect/base_types.h"
#include "platform/reflect/class_type.h"

namespace Engine {
namespace {

// Keyed by address: the program is linked statically, so a class has one type_info.
std::unordered_map<const std::type_info*, const Type*>& DescribedTypes() {
  // Having no destructor at exit keeps the map usable by code that runs while other statics are
  // torn down.
  [[clang::no_destroy]] static std::unordered_map<const std::type_info*, const Type*> types;
  return types;
}

// Without a dot, rfind gives npos, and npos + 1 wraps to 0, so the whole name is returned.
// "Engine.Vector3" gives "Vector3".
std::string_view LastPart(std::string_view name) { return name.substr(name.rfind('.') + 1); }

}  // namespace

const Type* FindDescribedType(const std::type_info& cpp_type) {
  const auto found = DescribedTypes().find(&cpp_type);
  return found != DescribedTypes().end() ? found->second : nullptr;
}

void TypeRegistry::Include(Registration registration) {
  if (std::ranges::count(included_, registration) > 0) return;
  // Noted before the call, so a registration that includes itself again, directly or through
  // another, returns at once instead of recursing.
  included_.push_back(registration);
  registration(*this);
}

Type& TypeRegistry::Define(std::string_view name) { return Define(name, TypeKind::Class); }

Type& TypeRegistry::Define(std::string_view name, TypeKind kind) {
  return Publish(Detail::NewType(kind, nullptr), name);
}

Type& TypeRegistry::Publish(Type& type, std::string_view name) {
  // A type without a C++ type skips this check. For the others, emplace reports false when the
  // class is already described, even under another name.
  const bool known_class = type.CppType() && !DescribedTypes().emplace(type.CppType(), &type).second;
  if (known_class || !by_name_.emplace(name, &type).second) {
    throw InvalidOperationError(std::string(name) + " is described twice");
  }
  // Sorting by last part and then full name puts "A.Button" and "B.Button" side by side, which the
  // scan in FindByLastName relies on.
  by_last_name_.emplace(std::pair(LastPart(name), name), &type);
  type.SetName(std::string(name));
  all_.push_back(&type);
  return type;
}

const Type* TypeRegistry::Find(std::string_view name) const {
  const auto found = by_name_.find(name);
  return found != by_name_.end() ? found->second : nullptr;
}

// For "UI.Button" the scan covers the names whose last part is "Button" and keeps those ending in
// ".UI.Button", such as "Engine.UI.Button". The name "UI.Button" itself is not matched, as no dot
// precedes it. The empty second key sorts before any full name, so the scan starts at the first
// candidate.
std::vector<const Type*> TypeRegistry::FindByLastName(std::string_view name) const {
  const std::string ending = "." + std::string(name);
  std::vector<const Type*> found;
  const std::string last(LastPart(name));
  for (auto entry = by_last_name_.lower_bound({last, ""}); entry != by_last_name_.end() && entry->first.first == last;
       ++entry) {
    if (entry->first.second.ends_with(ending)) found.push_back(entry->second);
  }
  return found;
}

bool TypeRegistry::IsNamespace(std::string_view name) const {
  const std::string prefix = std::string(name) + ".";
  // Names that share a prefix are adjacent in the sorted map, so the first one not below "Engine."
  // settles the answer.
  const auto next = by_name_.lower_bound(prefix);
  return next != by_name_.end() && next->first.starts_with(prefix);
}

TypeRegistry& Types() {
  // The base types are registered into a local registry, because calling Types() from inside this
  // initialiser would enter it again. They bypass Include, so they are not noted as included.
  [[clang::no_destroy]] static TypeRegistry types = [] {
    TypeRegistry made;
    RegisterBaseTypes(made);
    RegisterMathsTypes(made);
    return made;
  }();
  return types;
}

}  // namespace Engine
