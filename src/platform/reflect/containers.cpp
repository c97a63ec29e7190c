#include "platform/reflect/containers.h"

#include "platform/base/errors.h"
#include "platform/reflect/table.h"
#include "platform/reflect/type.h"

namespace Engine {
namespace {

[[noreturn]] void ThrowReadOnly() { throw InvalidOperationError("The collection is read-only"); }

}  // namespace

Value ListAccess::Create() const { ThrowReadOnly(); }
void ListAccess::Set(const Value&, size_t, const Value&) const { ThrowReadOnly(); }
void ListAccess::Insert(const Value&, size_t, const Value&) const { ThrowReadOnly(); }
void ListAccess::Erase(const Value&, size_t, size_t) const { ThrowReadOnly(); }

Value MapAccess::Create() const { ThrowReadOnly(); }
void MapAccess::Set(const Value&, const Value&, const Value&) const { ThrowReadOnly(); }
bool MapAccess::Erase(const Value&, const Value&) const { ThrowReadOnly(); }
void MapAccess::Clear(const Value&) const { ThrowReadOnly(); }

std::vector<Value> ElementsOf(const Value& list) {
  std::vector<Value> elements;
  if (list.Kind() == ValueKind::Table) {
    const auto table = list.AsTable();
    for (int64_t key = 1, length = table->Length(); key <= length; ++key) elements.push_back(table->Get(key));
    return elements;
  }
  const ListAccess* access = list.IsObject() ? list.GetType()->list : nullptr;
  if (!access) list.ThrowExpected("a list");
  for (size_t i = 0, count = access->Count(list); i < count; ++i) elements.push_back(access->Get(list, i));
  return elements;
}

}  // namespace Engine
