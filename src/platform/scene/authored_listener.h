// A listener written in a scene file: a method or a property of an object, found by name.
#pragma once

#include <optional>

#include "platform/reflect/type.h"

namespace Engine {

struct AuthoredListener {
  // Puts a listener like this on `event`. It is silent once its target is gone.
  void AddTo(const Value& event) const;

  Value target;
  const Method* method = nullptr;  // Or else `field`, which is assigned.
  const Field* field = nullptr;
  std::optional<Value> argument;  // In place of the event's own arguments.
};

// Passes as many of the arguments as the method has parameters for.
void CallWithWhatItTakes(const Method& method, const Value& self, Arguments arguments);

}  // namespace Engine
