/*
 * Keeps a type's description and answers questions about its name, bases and members. The builders
 * add to a type's own lists, and each new field or method name raises one counter shared by all
 * types. Lookups pass through Complete, which runs a description that was put off and gathers the
 * members again if the counter has moved. Even a const lookup may therefore rewrite the gathered
 * lists.
 */
#include "platform/reflect/type.h"

#include <algorithm>

#include "platform/base/errors.h"
#include "platform/base/text.h"
#include "platform/reflect/containers.h"

namespace Engine {
namespace {

// Counts the members added to any type, which tells a type that its gathered members may be out of date.
constinit uint32_t description_revision = 1;

template <class M>
const M* FindNamed(const std::vector<const M*>& members, std::string_view name) {
  const auto found = std::ranges::find(members, name, [](const M* member) -> std::string_view { return member->name; });
  return found != members.end() ? *found : nullptr;
}

template <class M>
void Overlay(std::vector<const M*>& members, const M* member) {
  // A hiding member takes the place of the hidden one, so the order stays: a base's [a, b] with an
  // own a gives [own a, b].
  const auto hidden = std::ranges::find(members, member->name, &Member::name);
  if (hidden != members.end()) {
    *hidden = member;
  } else {
    members.push_back(member);
  }
}

// A type's own members have distinct names, so with nothing to hide they need no search; some types have a thousand.
template <class M>
void OverlayOwn(std::vector<const M*>& members, const std::vector<std::unique_ptr<M>>& own) {
  // Read before the loop, since the first push_back would make the list look inherited.
  const bool inherits = !members.empty();
  for (const auto& member : own) inherits ? Overlay<M>(members, member.get()) : members.push_back(member.get());
}

}  // namespace

// Constructors have an empty name, so errors about them show just the type.
std::string Member::FullName() const { return name.empty() ? owner->Name() : owner->Name() + "." + name; }

Type::Type(TypeKind kind, const std::type_info* cpp_type, std::string name)
    : kind_(kind), cpp_type_(cpp_type), name_(std::move(name)) {
  // Points back at this object, which therefore has to stay at its address; copying is deleted.
  constructors_.owner = this;
}

std::string Type::Name() const {
  if (!name_.empty()) return name_;
  if (list) return "List<" + list->ElementType().Name() + ">";
  if (map) return "Map<" + map->KeyType().Name() + ", " + map->ElementType().Name() + ">";
  // An unnamed type that is no list, map or event must have a C++ type, which is dereferenced
  // here.
  return event ? "Event" : Text::Replace(CppTypeName(*cpp_type_), "::", ".");
}

std::string Type::ShortName() const {
  const std::string name = Name();
  // Cutting List<Engine.Vector3> at its last dot would leave "Vector3>", so containers keep the
  // full name. Without a dot or colon, npos + 1 wraps to 0 and the whole name stays.
  return list || map ? name : name.substr(name.find_last_of(".:") + 1);
}

std::string Type::Namespace() const {
  const size_t dot = name_.rfind('.');
  return dot == std::string::npos ? "" : name_.substr(0, dot);
}

bool Type::IsA(const Type& other) const {
  return this == &other || std::ranges::any_of(bases_, [&](const Base& base) { return base.type->IsA(other); });
}

void* Type::Cast(void* address, const Type& target) const {
  if (this == &target) return address;
  for (const Base& base : bases_) {
    // A base may lie at an offset inside the object, so the address is adjusted at each step
    // before the search goes on.
    if (void* found = base.type->Cast(base.upcast(address), target)) return found;
  }
  return nullptr;
}

void Type::Complete() const {
  // Cleared before the call, so a description that asks for members of its own type does not start
  // again.
  if (const auto describe = std::exchange(describe_later_, nullptr)) describe(const_cast<Type&>(*this));
  // The counter starts at 1 and gathered_at_ at 0, so a new type gathers at least once.
  if (gathered_at_ == description_revision) return;

  std::vector<const Field*> fields;
  std::vector<const Method*> methods;
  const auto inherit = [&](const Type& base) {
    for (const Field* field : base.Fields()) Overlay(fields, field);
    for (const Method* method : base.Methods()) Overlay(methods, method);
  };
  // Later overlays hide earlier ones: own members win over the shared container members, those
  // over the bases, and a later base over an earlier one.
  for (const Base& base : bases_) inherit(*base.type);
  if (const Type* shared = ContainerMembers(*this)) inherit(*shared);
  OverlayOwn(fields, own_fields_);
  OverlayOwn(methods, own_methods_);
  // Somebody may be walking the old lists; they are replaced only when they have really changed.
  if (fields != fields_) fields_ = std::move(fields);
  if (methods != methods_) methods_ = std::move(methods);
  // Read at the end, because completing a base may have raised the counter; the older value would
  // force another gathering.
  gathered_at_ = description_revision;
}

const std::vector<const Field*>& Type::Fields() const {
  Complete();
  return fields_;
}

const std::vector<const Method*>& Type::Methods() const {
  Complete();
  return methods_;
}

const Method& Type::Constructors() const {
  Complete();
  return constructors_;
}

const Field* Type::FindField(std::string_view name) const { return FindNamed(Fields(), name); }
const Method* Type::FindMethod(std::string_view name) const { return FindNamed(Methods(), name); }

bool Type::HasDefaultConstructor() const {
  return std::ranges::any_of(Constructors().overloads, [](const Overload& constructor) {
    // Defaults cover the last parameters, so equal counts mean that no argument is needed; 0 and 0
    // also passes.
    return constructor.parameters.size() == constructor.defaults.size();
  });
}

Value Type::Create() const {
  if (list) return list->Create();
  if (map) return map->Create();
  if (!HasDefaultConstructor()) throw MissingMethodError(Name() + " has no default constructor");
  // HasDefaultConstructor has already completed the type, so the member can be used directly.
  return constructors_.Call({});
}

Field& Type::AddField(Field field) {
  // Only the type's own fields are searched; a base's field of the same name is allowed and
  // becomes hidden.
  if (std::ranges::count(own_fields_, field.name, &Member::name) > 0) {
    throw InvalidOperationError(Name() + "." + field.name + " is described twice");
  }
  ++description_revision;
  field.owner = this;
  return *own_fields_.emplace_back(std::make_unique<Field>(std::move(field)));
}

Method& Type::AddMethod(std::string_view name) {
  for (const auto& method : own_methods_) {
    // Returning the existing method collects overloads under one name. The counter can stay, as
    // gathered lists point to this same object.
    if (method->name == name) return *method;
  }
  ++description_revision;
  Method& method = *own_methods_.emplace_back(std::make_unique<Method>());
  method.name = name;
  method.owner = this;
  return method;
}

// Leaves the counter alone: constructors are not inherited, so no gathered list depends on them.
Method& Type::EditConstructors() { return constructors_; }

}  // namespace Engine
