/*
 * Calls the held function with untyped arguments; InstCall puts the table first, so (1, 2) arrives
 * as (table, 1, 2), and goes through Call.
 */
#include "core/lua/lua_function_wrapper.h"

using namespace Engine;

namespace LuaModule {

CallResults LuaFunctionWrapper::Call(std::span<const Value> args) const {
  const auto function = mFunc;
  return function ? CallResults(function->Call(args)) : std::nullopt;
}

CallResults LuaFunctionWrapper::InstCall(std::span<const Value> args) const {
  std::vector<Value> all{mTable};
  all.insert(all.end(), args.begin(), args.end());
  return Call(all);
}

}  // namespace LuaModule
