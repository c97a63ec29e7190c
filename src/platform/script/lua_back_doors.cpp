// The debug library can reach the pointers that native code keeps in upvalues, metatables, stack slots and the
// registry, and malformed bytecode can corrupt the machine. What a debugger written in Lua needs is left.
//
// Each guard is native and runs the library's function as a part of itself. One that called it through Lua would show
// it to the scripts: as an upvalue, or as a frame that a hook can look at.

#include "platform/script/lua_state.h"

namespace Engine {
namespace {

int Original(lua_State* lua) { return lua_tocfunction(lua, lua_upvalueindex(1))(lua); }

template <int kModeArgument>
int LoadText(lua_State* lua) {
  // An absent environment is not a nil one, so nothing is added after the mode.
  if (lua_gettop(lua) < kModeArgument) lua_settop(lua, kModeArgument);
  lua_pushliteral(lua, "t");
  lua_replace(lua, kModeArgument);
  return Original(lua);
}

int ReachUpvalue(lua_State* lua) { return lua_iscfunction(lua, 1) ? 0 : Original(lua); }

// The io library knows its files by their metatable alone.
int SetMetatable(lua_State* lua) {
  luaL_argcheck(lua, !lua_isuserdata(lua, 1), 1, "the metatable of a userdata cannot be changed");
  return Original(lua);
}

// A slot without a name belongs to native code, or holds what native code left there.
int GetLocal(lua_State* lua) {
  const int results = Original(lua);
  if (results != 2 || !std::string_view(lua_tostring(lua, -2)).ends_with("temporary)")) return results;
  return lua_pushnil(lua), 1;
}

// A native function on the stack may be one that trusts its caller, such as the one that frees a string buffer.
int GetInfo(lua_State* lua) {
  const bool of_frame = !lua_isfunction(lua, lua_isthread(lua, 1) ? 2 : 1);
  const int results = Original(lua);
  if (!of_frame || !lua_istable(lua, -1)) return results;
  const StackGuard guard(lua);
  lua_getfield(lua, -1, "func");
  if (lua_iscfunction(lua, -1)) lua_pushnil(lua), lua_setfield(lua, -3, "func");
  return results;
}

// It runs the coroutine's __close methods, which may close another, and Lua counts the depth of each apart.
int CloseCoroutine(lua_State* lua) {
  LuaState::Of(lua).RequireNativeStack();
  return Original(lua);
}

struct Door {
  const char* library;
  const char* name;
  lua_CFunction guard;
};

constexpr Door kGuarded[] = {{"_G", "load", LoadText<3>},
                             {"_G", "loadfile", LoadText<2>},
                             {"debug", "getupvalue", ReachUpvalue},
                             {"debug", "setupvalue", ReachUpvalue},
                             {"debug", "setmetatable", SetMetatable},
                             {"debug", "getlocal", GetLocal},
                             {"debug", "getinfo", GetInfo},
                             {"coroutine", "close", HostFunction<CloseCoroutine>}};

constexpr std::string_view kRemoveTheRest = R"(
  debug.getregistry, debug.setlocal, debug.debug, package.loadlib = nil
  debug.getmetatable = getmetatable
  local loadfile, assert = loadfile, assert
  function dofile(path) return assert(loadfile(path))() end
  for i = #package.searchers, 2, -1 do package.searchers[i] = nil end
)";

}  // namespace

void CloseBackDoors(lua_State* lua) {
  for (const auto& [library, name, guard] : kGuarded) {
    lua_getglobal(lua, library);
    lua_getfield(lua, -1, name);
    lua_pushcclosure(lua, guard, 1);
    lua_setfield(lua, -2, name);
    lua_pop(lua, 1);
  }
  LoadChunk(lua, kRemoveTheRest, "host");
  lua_call(lua, 0, 0);
}

}  // namespace Engine
