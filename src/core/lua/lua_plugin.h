// The owner of the one Lua environment, and of the loader that finds its modules: first among the downloaded patch
// files, then in the asset package. LuaInitializer makes and ends it.
#pragma once

#include "core/lua/lua_script_env.h"

namespace LuaModule {

class LuaPlugin {
 public:
  // Real seconds between two ticks.
  static constexpr float GCInterval = 10;

  // Null while there is none.
  static std::shared_ptr<LuaScriptEnv> LuaEnv();

  void OnInit();
  // When the environment refuses, its error passes on and it stays in LuaEnv.
  void OnDispose();
  void Update(float elapse_time, float real_elapse_time);
  void Tick();

  // See LuaTableWrapper for the errors.
  static LuaTableWrapper GetGlobalTable(std::string_view name) { return Global().GetTable(name); }
  static LuaFunctionWrapper GetGlobalFunction(std::string_view name) { return Global().GetFunction(name); }
  // NullReferenceError while there is no environment.
  static LuaTableWrapper Global();

  // Whether the path's folder holds a file of that name, with any extension.
  static bool CheckExists(std::string_view path);
  // The source of a module such as "a.b", whose name becomes "a/b".
  static std::optional<Engine::Bytes> CustomLuaLoad(std::string& file_name);

 private:
  float _gcTime = 0;
};

}  // namespace LuaModule
