/*
 * Finds script functions by name and either calls them or hands them out. CallMethod and
 * InstCallMethod share CallByName, which logs a failure and returns no results. The QueryFunction
 * forms only look up: the global one raises an error for a missing function, the table one returns
 * an empty wrapper.
 */
#include "core/lua/lua_utils.h"

#include "core/kit/logging/lumo_log.h"
#include "core/lua/lua_plugin.h"

using namespace Engine;
using namespace LuaModule;

namespace LumoKit {
namespace {

CallResults CallByName(std::string_view name, std::string_view func, std::span<const Value> args,
                       CallResults (LuaFunctionWrapper::*call)(std::span<const Value>) const) {
  // Declared outside the try so that the handler can tell the cases apart: still empty, the global
  // table was not found; filled, the function was missing or its call failed.
  LuaTableWrapper table;
  try {
    table = LuaPlugin::GetGlobalTable(name);
    return (table.GetFunction(func).*call)(args);
  } catch (const std::exception&) {
    if (table) {
      LumoLog::ErrorFormat("这个{0}.lua脚本的<{1}>方法异常,错误日志为<{2}>", name, func,
                           DescribeError(std::current_exception()));
    } else {
      LumoLog::ErrorFormat("找不到这个{0}.lua脚本", name);
    }
    return std::nullopt;
  }
}

}  // namespace

CallResults LuaUtils::CallMethod(std::string_view name, std::string_view func, const std::vector<Value>& args) {
  return CallByName(name, func, args, &LuaFunctionWrapper::Call);
}

CallResults LuaUtils::InstCallMethod(std::string_view name, std::string_view func, const std::vector<Value>& args) {
  return CallByName(name, func, args, &LuaFunctionWrapper::InstCall);
}

LuaFunctionWrapper LuaUtils::QueryFunction(std::string_view name) {
  LuaFunctionWrapper function = LuaPlugin::Global().FindFunction(name);
  // A global that is not a function, such as a number, ends here too.
  if (!function) throw MissingMethodError(Format("Method '[global].{0}' not found.", name));
  return function;
}

LuaFunctionWrapper LuaUtils::QueryFunction(const LuaTableWrapper& table, std::string_view func_name) {
  // Stays empty when the lookup raises, so that case is logged like an absent function.
  LuaFunctionWrapper function;
  try {
    function = table.FindFunction(func_name);
  } catch (const Error&) {
    // A strict table raises an error for a name that it lacks.
  }
  if (function) {
    LumoLog::DebugFormat("/> Find function: {0}", func_name);
  } else {
    LumoLog::WarningFormat("?> NO function: {0}", func_name);
  }
  return function;
}

}  // namespace LumoKit
