// A scene with the game's own Lua environment in it.
#pragma once

#include "core/kit/settings/applet.h"
#include "core/lua/lua_initializer.h"
#include "core/lua/lua_plugin.h"
#include "core/lua/lua_types.h"
#include "platform/packages/packages_types.h"
#include "tests/support/ui/ui_test.h"

namespace Testing {

// Scripts and host code run against one live environment, and scripts report back through note.
class LuaFixture : public UiTest {
 protected:
  LuaFixture() : UiTest({LumoKit::RegisterLuaTypes, Engine::RegisterPackageTypes}) {
    Match3::Applet::Initialize();
    LumoKit::LuaInitializer::Initialize([this](auto made) { plugin = made; });
    // table.pack records the number of arguments in n, so a nil in the list is kept: note(7, nil)
    // gives "7:nil".
    Run(R"(
      local notes = {}
      function note(...)
        local words = table.pack(...)
        for i = 1, words.n do words[i] = tostring(words[i]) end
        notes[#notes + 1] = table.concat(words, ":")
      end
      function takeNotes()
        local text = table.concat(notes, " ")
        notes = {}
        return text
      end)");
  }

  // Looks up the current environment on each call, so it also works after a reset. Further results
  // are dropped, and a chunk without results gives nil.
  static Engine::Value Run(std::string_view chunk) {
    const auto results = LuaModule::LuaPlugin::LuaEnv()->DoString(chunk);
    return results.empty() ? Engine::Value() : results.front();
  }
  // What the scripts have passed to `note` since the last call.
  static std::string Notes() { return Run("return takeNotes()").ToString(); }

  // Set by the callback during construction; a later Initialize with another callback leaves it as
  // it was.
  std::shared_ptr<LuaModule::LuaPlugin> plugin;
};

}  // namespace Testing
