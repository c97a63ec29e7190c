#include "platform/reflect/convert.h"

#include <deque>
#include <mutex>

#include "platform/base/errors.h"
#include "platform/base/format.h"

namespace Engine::Detail {

Type& NewType(TypeKind kind, const std::type_info* cpp_type, std::string name) {
  // A worker thread may be the first to put an object of some class into a Value.
  [[clang::no_destroy]] static std::mutex mutex;
  [[clang::no_destroy]] static std::deque<Type> types;
  const std::scoped_lock lock(mutex);
  return types.emplace_back(kind, cpp_type, std::move(name));
}

const Type& BasicType(TypeKind kind) {
  [[clang::no_destroy]] static const Type types[] = {
      {TypeKind::Any, nullptr, "any"},         {TypeKind::Bool, nullptr, "boolean"},
      {TypeKind::Integer, nullptr, "integer"}, {TypeKind::Number, nullptr, "number"},
      {TypeKind::String, nullptr, "string"},   {TypeKind::Function, nullptr, "function"},
      {TypeKind::Table, nullptr, "table"}};
  const Type* type = types;
  while (type->Kind() != kind) ++type;
  return *type;
}

void ThrowIntegerRange(int64_t value, int64_t min, int64_t max) {
  throw OutOfRangeError(Format("expected an integer from {0} to {1}, got {2}", min, max, value));
}

void ThrowNotShared(const Value& value) {
  throw InvalidCastError("this " + value.Describe() + " belongs to another object and cannot be shared");
}

int64_t EnumValue(const Value& value, const Type& type) {
  if (value.Kind() == ValueKind::Integer || value.Kind() == ValueKind::Number) return value.AsInteger();
  if (value.Kind() != ValueKind::String || !type.enum_names) value.ThrowExpected(type.Name());
  if (const auto member = type.enum_names->ValueOf(value.AsString())) return *member;
  throw InvalidCastError(Format("{0} has no member '{1}'", type, value));
}

Handle HandleOf(const Value& value, const Type& type) {
  if (value.IsNil()) return {};
  const Type* actual = value.GetType();
  if (!actual || !actual->is_handle || !actual->IsA(type)) value.ThrowExpected(type.Name());
  return value.Guard();
}

}  // namespace Engine::Detail
