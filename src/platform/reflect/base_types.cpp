#include "platform/reflect/base_types.h"

#include "platform/base/log.h"
#include "platform/base/random.h"
#include "platform/reflect/adds_listener.h"
#include "platform/reflect/describe.h"

namespace Engine {

void RegisterBaseTypes(TypeRegistry& types) {
  types.Class<Object>("Engine.Object")
      .Method<&Object::GetInstanceID>("GetInstanceID")
      .Method<&Object::ToString>("ToString")
      .Static<[](const Value& object) { return !object.IsNil() && !object.IsDestroyed(); }>("IsAlive");

  types.Class<Type>("Engine.Type")
      .Property<&Type::ShortName>("Name")
      .Property<&Type::Name>("FullName")
      .Property<&Type::Namespace>("Namespace")
      .Method<&Type::IsA>("IsA")
      .Method<&Type::ToString>("ToString");

  types.Class<EventAccessor>("Engine.EventAccessor")
      .Method<[](const EventAccessor& event, const Value& listener) { event.add(event.self, listener); }>("AddListener")
      .With(AddsListener{})
      .Method<[](const EventAccessor& event, const Value& listener) { event.remove(event.self, listener); }>(
          "RemoveListener");

  types.Enum<LogType>("Engine.LogType");
  types.StaticClass("Engine.Debug")
      .Static<[](const Value& message) { Log::Info(message.ToString()); }>("Log")
      .Static<[](const Value& message) { Log::Warning(message.ToString()); }>("LogWarning")
      .Static<[](const Value& message) { Log::Error(message.ToString()); }>("LogError")
      .Static<[](const Value& message) { Log::Assert(message.ToString()); }>("LogAssertion")
      .StaticProperty<&Log::Filter, &Log::SetFilter>("Filter")
      .StaticProperty<&Log::Enabled, &Log::SetEnabled>("Enabled");

  types.StaticClass("Engine.Random")
      .StaticProperty<[] { return Random::Shared().Value(); }>("Value")
      .StaticProperty<[] { return Random::Shared().InsideUnitCircle(); }>("InsideUnitCircle")
      // Both go from `min` up to, but never reach, `max`. Two integers give an integer.
      .Static<[](int32_t min, int32_t max) { return Random::Shared().Range(min, max); }>("Range")
      .Static<[](float min, float max) { return Random::Shared().Range(min, max); }>("Range")
      .Static<[](uint64_t seed) { Random::Shared().Seed(seed); }>("Seed");
}

}  // namespace Engine
