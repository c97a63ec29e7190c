#include "platform/reflect/describe.h"

namespace Engine {

void TypeBuilder::AddField(std::string_view name, FieldParts parts) {
  Field field;
  field.name = name;
  field.getter = parts.getter;
  field.setter = parts.setter;
  field.type_of = parts.type_of;
  field.is_static = parts.is_static;
  field.in_place = parts.in_place;
  last_field_ = &type_.AddField(std::move(field));
  last_method_ = nullptr;
}

void TypeBuilder::AddOverload(Method& method, Overload overload) {
  method.Add(std::move(overload));
  last_method_ = &method;
  last_field_ = nullptr;
}

Member& TypeBuilder::LastMember() const { return last_method_ ? static_cast<Member&>(*last_method_) : LastField(); }

Field& TypeBuilder::LastField() const {
  if (!last_field_) throw InvalidOperationError(type_.Name() + ": this qualifier must follow a field or a property");
  return *last_field_;
}

void TypeBuilder::SetDefaults(std::vector<Value> defaults) {
  if (!last_method_ || defaults.size() > last_method_->overloads.back().parameters.size()) {
    throw InvalidOperationError(type_.Name() + ": defaults must follow a function with as many parameters");
  }
  last_method_->overloads.back().defaults = std::move(defaults);
}

void TypeBuilder::AddAttribute(std::any attribute) {
  (last_field_ || last_method_ ? LastMember().attributes : type_.attributes).Add(std::move(attribute));
}

}  // namespace Engine
