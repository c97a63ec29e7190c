// The one callback through which the scripts hear of named events. Bridge offers it to them; it is kept here so that
// the bridges and the services, which lie below Bridge, can call it.
#pragma once

#include <memory>
#include <vector>

#include "platform/reflect/callable.h"

namespace LumoKit {

class LuaNotifications {
 public:
  // Replaces an earlier callback. It does not count as a delegate bridge.
  static void SetNotifyToLua(std::shared_ptr<Engine::Callable> callback /*function(name: string, args: EventArgs?)*/);
  static void ClearNotifyToLua() { SetNotifyToLua(nullptr); }
  static bool HasNotifyToLua();
  // Without a callback the notification is dropped. The script's error reaches the caller.
  static void NotifyToLua(const std::vector<Engine::Value>& args);
};

}  // namespace LumoKit
