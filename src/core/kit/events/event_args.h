// The payload of a named event. An event without arguments has none.
#pragma once

#include <memory>
#include <optional>
#include <string>

#include "platform/base/delegate.h"
#include "platform/base/list.h"
#include "platform/reflect/convert.h"

namespace Supports {

struct EventArgs {
  // The payload for these arguments: null for none, and with the code and JSON text of a KQError that comes first.
  static std::shared_ptr<EventArgs> For(Engine::List<Engine::Value> list);

  // Nil past the end; OutOfRangeError for a negative index.
  Engine::Value operator[](int32_t index) const;
  template <class T = Engine::Value>
  T Get(int32_t index) const {
    return Engine::FromValue<T>((*this)[index]);
  }

  int32_t Code = 0;
  std::optional<std::string> Info;
  Engine::List<Engine::Value> Args;
};

using EventHandler = Engine::Action<const std::string& /*name*/, const std::shared_ptr<EventArgs>& /*args*/>;

}  // namespace Supports
