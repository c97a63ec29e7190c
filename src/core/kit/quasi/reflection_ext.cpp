#include "core/kit/quasi/reflection_ext.h"

#include "core/kit/logging/lumo_log.h"
#include "platform/reflect/type.h"

using namespace Engine;

namespace LumoKit::Quasi {
namespace {

// Nil for the static members.
std::string Dump(const Type& type, const Value& instance) {
  std::string text = Format("Dump {0} {{\n", type.ShortName());
  for (const Field* field : type.Fields()) {
    if (field->is_static == instance.IsNil()) text += Format("\t{0}: {1}\n", field->name, field->Get(instance));
  }
  return text + "}\n";
}

std::string Printed(std::string text) {
  LumoLog::Debug(text);
  return text;
}

}  // namespace

std::string ReflectionExt::DumpInstMembers(const Value& object) {
  if (!object.IsObject()) object.ThrowExpected("an object");
  return Dump(*object.GetType(), object);
}

std::string ReflectionExt::DumpStaticMembers(const Type& type) { return Dump(type, {}); }
std::string ReflectionExt::PrintInstMembers(const Value& object) { return Printed(DumpInstMembers(object)); }
std::string ReflectionExt::PrintMembers(const Type& type) { return Printed(DumpStaticMembers(type)); }

}  // namespace LumoKit::Quasi
