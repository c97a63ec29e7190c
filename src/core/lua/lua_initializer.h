// Makes the Lua environment, with its global aliases, and ends it for a soft restart.
#pragma once

#include <memory>
#include <string_view>

#include "platform/base/delegate.h"

namespace LuaModule {
class LuaPlugin;
}

namespace LumoKit {

class LuaInitializer {
 public:
  // Runs in each new environment. docs/scripting.md lists what it defines.
  static const std::string_view PreloadScript;

  // Calls back, before it returns, with the plugin that exists or with a new one.
  static void Initialize(const Engine::Action<std::shared_ptr<LuaModule::LuaPlugin>>& callback);
  // While the host holds Lua callbacks this raises Engine::CallbacksAliveError and changes nothing: try again later.
  static void DisposeAndReset();
};

}  // namespace LumoKit
