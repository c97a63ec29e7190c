#include "platform/script/lua_state.h"

#include <array>
#include <utility>

#include "platform/base/text.h"

namespace Engine {
namespace {

int NewAnchoredTable(lua_State* lua, const char* mode = nullptr) {
  lua_newtable(lua);
  if (mode) {
    lua_newtable(lua);
    lua_pushstring(lua, mode);
    lua_setfield(lua, -2, "__mode");
    lua_setmetatable(lua, -2);
  }
  return luaL_ref(lua, LUA_REGISTRYINDEX);
}

// Left to itself the registry keeps its newest references in its hash part, where finding one takes a division.
void ReserveReferences(lua_State* lua) {
  std::array<int, 1000> references;
  for (int& reference : references) lua_pushboolean(lua, true), reference = luaL_ref(lua, LUA_REGISTRYINDEX);
  for (auto last = references.rbegin(); last != references.rend(); ++last) luaL_unref(lua, LUA_REGISTRYINDEX, *last);
}

// The message handler of every protected call.
int AddTraceback(lua_State* lua) {
  const std::string_view message = luaL_tolstring(lua, 1, nullptr);
  // An error that has crossed the host and come back has the deeper traceback already.
  if (message.find("\nstack traceback:") == std::string_view::npos) luaL_traceback(lua, lua, message.data(), 1);
  return 1;
}

struct ProtectedWork {
  const std::function<void(lua_State*)>& work;
  std::exception_ptr error;
};

// Handed over here and not on the stack, since debug.getinfo lets a script find RunProtected and call it.
constinit ProtectedWork* next_work = nullptr;

int RunProtected(lua_State* lua) {
  if (!next_work) return luaL_error(lua, "this function belongs to the host");
  ProtectedWork& call = *std::exchange(next_work, nullptr);
  lua_settop(lua, 0);
  try {
    call.work(lua);
  } catch (const std::exception&) {
    call.error = std::current_exception();
  }
  return 0;
}

}  // namespace

LuaState::LuaState() : main_(luaL_newstate()) {
  if (!main_) throw std::bad_alloc();
  *static_cast<LuaState**>(lua_getextraspace(main_)) = this;
  // Only running out of memory can raise an error outside a protected call.
  lua_atpanic(main_, [](lua_State* lua) -> int { ThrowScriptError(lua); });
  ReserveReferences(main_);
  objects = NewAnchoredTable(main_, "v");
  metatables = NewAnchoredTable(main_);
  class_types = NewAnchoredTable(main_);
  lua_pushcfunction(main_, AddTraceback);
}

void LuaState::Close() {
  // Finalisers run inside lua_close, and must find the state closed already.
  if (lua_State* lua = std::exchange(main_, nullptr)) lua_close(lua);
  callbacks.clear();
  loaders.clear();
}

int LuaState::Anchor(lua_State* lua, int index) {
  luaL_checkstack(lua, 3, nullptr);
  lua_pushvalue(lua, index);
  ReleaseDropped(lua);
  return luaL_ref(lua, LUA_REGISTRYINDEX);
}

void LuaState::ReleaseLater(int reference) {
  const std::scoped_lock lock(dropped_mutex_);
  dropped_.push_back(reference);
}

void LuaState::ReleaseDropped(lua_State* lua) {
  const std::scoped_lock lock(dropped_mutex_);
  for (const int reference : dropped_) luaL_unref(lua, LUA_REGISTRYINDEX, reference);
  dropped_.clear();
}

void LuaState::Protect(const std::function<void(lua_State*)>& work) {
  const HostEntry lua(*this);
  ProtectedWork call{work};
  lua_pushcfunction(lua, RunProtected);
  // A script's hook may run between here and RunProtected, and call the host.
  ProtectedWork* const outer = std::exchange(next_work, &call);
  const int status = lua_pcall(lua, 0, 0, lua.Handler());
  next_work = outer;
  if (status != LUA_OK) ThrowScriptError(lua);
  if (call.error) std::rethrow_exception(call.error);
}

void HostEntry::Prepare(int slots) {
  if (!lua_) throw InvalidOperationError("The Lua environment has been disposed");
  if (!lua_checkstack(lua_, slots + 1)) throw ScriptError("stack overflow");
  if (!state_.IsEntered()) return;
  lua_pushcfunction(lua_, AddTraceback);
  handler_ = lua_gettop(lua_);
}

void HostEntry::Restore() {
  lua_settop(lua_, handler_ - 1);
  // Pushed anew, since Lua clears the whole stack when it runs out of memory outside a protected call.
  if (!state_.IsEntered()) lua_pushcfunction(lua_, AddTraceback);
}

void ThrowScriptError(lua_State* lua) {
  throw ScriptError(lua_type(lua, -1) == LUA_TSTRING ? lua_tostring(lua, -1)
                                                     : "the script raised an error without a text");
}

void LoadChunk(lua_State* lua, std::string_view chunk, std::string_view name) {
  chunk = Text::WithoutByteOrderMark(chunk);
  const std::string label = "@" + std::string(name);
  if (luaL_loadbufferx(lua, chunk.data(), chunk.size(), label.c_str(), "t") != LUA_OK) ThrowScriptError(lua);
}

void PushCurrentError(lua_State* lua) {
  lua_settop(lua, 0);
  try {
    throw;
  } catch (const ScriptError& error) {
    PushText(lua, error.Message());
  } catch (const std::exception&) {
    luaL_where(lua, 1);
    PushText(lua, DescribeError(std::current_exception()));
    lua_concat(lua, 2);
  }
}

}  // namespace Engine
