#include "core/kit/registry/services.h"

#include <unordered_map>

#include "platform/reflect/convert.h"
#include "platform/scene/world.h"

using namespace Engine;

namespace LumoKit {

struct Services::Registry {
  std::unordered_map<const Type*, Entry> entries;
};

void Services::Register(const Type& type, Entry entry) { std::swap(World::Get<Registry>().entries[&type], entry); }

Services::Entry Services::Find(const Type& type) {
  const Registry* registry = World::Find<Registry>();
  if (!registry) return {};
  const auto found = registry->entries.find(&type);
  return found != registry->entries.end() ? found->second : Entry();
}

void Services::RegisterValue(const Type& type, const Value& service) {
  if (service.IsNil()) return Register(type, {});
  if (!service.IsObject() || !service.GetType()->IsA(type)) service.ThrowExpected(type.Name());
  if (service.Guard().IsSet()) return Register(type, {FromValue<Ref<IService>>(service), nullptr});
  Register(type, {nullptr, FromValue<std::shared_ptr<IService>>(service), service.Address(type)});
}

Value Services::RetrieveValue(const Type& type) {
  const Entry entry = Find(type);
  if (!entry.shared) return ToValue(entry.component);
  // A provider whose own class is not described still has the members of its interface.
  const Value provider = ToValue(entry.shared);
  return provider.GetType()->IsA(type) ? provider : Value::Shared(type, entry.address, entry.shared);
}

}  // namespace LumoKit
