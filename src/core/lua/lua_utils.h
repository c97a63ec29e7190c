// The host's way into the scripts by name, through the current environment.
#pragma once

#include <string>

#include "core/lua/lua_table_wrapper.h"
#include "platform/base/json_fwd.h"

namespace LumoKit {

class LuaUtils {
 public:
  // Call a function of the global table `name`; the second passes the table first. Neither raises: a failure is an
  // error line and no results.
  static LuaModule::CallResults CallMethod(std::string_view name, std::string_view func,
                                           const std::vector<Engine::Value>& args = {});
  static LuaModule::CallResults InstCallMethod(std::string_view name, std::string_view func,
                                               const std::vector<Engine::Value>& args = {});

  // A global function; MissingMethodError when there is none.
  static LuaModule::LuaFunctionWrapper QueryFunction(std::string_view name);
  // An optional function of a table: empty when there is none. It logs which.
  static LuaModule::LuaFunctionWrapper QueryFunction(const LuaModule::LuaTableWrapper& table,
                                                     std::string_view func_name);

  // Calls a global function. Given no arguments, it passes the one argument 0.
  static void InvokeAction(std::string_view name) { InvokeAction(name, 0); }
  template <class... Args>
  static void InvokeAction(std::string_view name, Args&&... args) {
    QueryFunction(name).InvokeAction(std::forward<Args>(args)...);
  }

  // Every table becomes an object, an array too, with its keys' texts as names. Two keys with one text are an
  // ArgumentError, and so is a table that contains itself.
  static Engine::Json ConvertLuaTableToJObject(const std::shared_ptr<Engine::Table>& table);
  static std::string ConvertLuaTableToJson(const std::shared_ptr<Engine::Table>& table);
  static void DumpLuaTableToJObject(const std::shared_ptr<Engine::Table>& table, Engine::Json& parent);
};

}  // namespace LumoKit
