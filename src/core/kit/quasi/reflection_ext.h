// Texts for debugging that list the described fields and properties of an object, or the static ones of a type:
//
//   Dump Vector2 {
//   <tab>x: 1
//   <tab>y: 2
//   }
#pragma once

#include <string>

#include "platform/reflect/value.h"

namespace LumoKit::Quasi {

class ReflectionExt {
 public:
  static std::string DumpInstMembers(const Engine::Value& object);
  static std::string DumpStaticMembers(const Engine::Type& type);
  // The same, also written as a debug line.
  static std::string PrintInstMembers(const Engine::Value& object);
  static std::string PrintMembers(const Engine::Type& type);
};

}  // namespace LumoKit::Quasi
