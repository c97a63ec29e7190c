// The game's Lua environment. Once it is disposed, running a chunk is an error, and the upkeep and the diagnostics do
// nothing.
#pragma once

#include <string>

#include "core/lua/lua_table_wrapper.h"
#include "platform/script/script_environment.h"

namespace LuaModule {

class LuaScriptEnv {
 public:
  explicit LuaScriptEnv(std::shared_ptr<Engine::ScriptEnvironment> environment);

  const LuaTableWrapper& Global() const { return mGlobalTable; }
  std::vector<Engine::Value> DoString(std::string_view chunk, std::string_view chunk_name = "chunk");
  LuaTableWrapper NewTable();

  // Lets go of the tables and functions that the host has dropped.
  void Tick();
  void GC();
  int64_t MemoryBytes() const;
  // Raises CallbacksAliveError, and changes nothing, while a delegate bridge is alive.
  void Dispose();

  // A delegate bridge is a Lua function that the host holds as a Delegate, such as a listener of an event.
  int32_t GetAliveDelegateBridgeCount() const;
  // "alive=3 types=[void (int):2, void ():1]", the commonest first.
  std::string GetAliveDelegateBridgeSummary(int32_t max_types) const;
  // "aliveDetails=[ref=7 types=[void (int)] create=Home.lua:12; ...]", by reference.
  std::string GetAliveDelegateBridgeDetails(int32_t max_items) const;
  // Cuts them all loose, and says how many there were.
  int32_t ForceReleaseDelegateBridgesForSoftRestart();

 private:
  std::vector<Engine::ScriptEnvironment::Callback> Bridges() const;

  std::shared_ptr<Engine::ScriptEnvironment> mEnv;
  LuaTableWrapper mGlobalTable;
};

}  // namespace LuaModule
