#include "platform/script/lua_state.h"

#include <algorithm>
#include <array>
#include <utility>

#include <sys/resource.h>

#include "platform/base/text.h"
#include "platform/script/lua_values.h"

namespace Engine {
namespace {

int NewAnchoredTable(lua_State* lua) {
  lua_newtable(lua);
  return luaL_ref(lua, LUA_REGISTRYINDEX);
}

// Lua does not finalise what is made while it closes, so the host objects that the last finalisers asked for would
// leak.
int EmptyLateBoxes(lua_State* lua) {
  for (lua_pushnil(lua); lua_next(lua, 1); lua_pop(lua, 1)) {
    if (Box* box = Box::At(lua, -1)) box->value = Value();
  }
  return 0;
}

// Its finaliser is the first to be set, and so the last to run.
int NewObjectTable(lua_State* lua) {
  lua_newtable(lua);
  lua_newtable(lua);
  lua_pushliteral(lua, "v");
  lua_setfield(lua, -2, "__mode");
  lua_pushcfunction(lua, EmptyLateBoxes);
  lua_setfield(lua, -2, "__gc");
  lua_setmetatable(lua, -2);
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

uintptr_t StackPosition() { return reinterpret_cast<uintptr_t>(__builtin_frame_address(0)); }

// Half of the stack, which grows downwards. The rest is for the calls that Lua allows between two checks.
uintptr_t StackLimit() {
  constexpr rlim_t kUsualSize = 8 << 20;
  rlimit size{.rlim_cur = kUsualSize};
  getrlimit(RLIMIT_STACK, &size);
  return StackPosition() - static_cast<uintptr_t>(std::min(size.rlim_cur, kUsualSize) / 2);
}

struct ProtectedWork {
  const std::function<void(lua_State*)>& work;
  std::exception_ptr error;
};

int RunProtected(lua_State* lua) {
  ProtectedWork& call = *static_cast<ProtectedWork*>(lua_touserdata(lua, 1));
  lua_settop(lua, 0);
  try {
    call.work(lua);
  } catch (const std::exception&) {
    call.error = std::current_exception();
  }
  return 0;
}

}  // namespace

LuaState::LuaState() : main_(luaL_newstate()), stack_limit_(StackLimit()) {
  if (!main_) throw std::bad_alloc();
  *static_cast<LuaState**>(lua_getextraspace(main_)) = this;
  // Only running out of memory can raise an error outside a protected call.
  lua_atpanic(main_, [](lua_State* lua) -> int { ThrowScriptError(lua); });
  ReserveReferences(main_);
  objects = NewObjectTable(main_);
  metatables = NewAnchoredTable(main_);
  class_types = NewAnchoredTable(main_);
  lua_pushcfunction(main_, AddTraceback);
  all_.push_back(this);
}

LuaState::~LuaState() {
  Close();
  std::erase(all_, this);
}

void LuaState::Close() {
  if (!main_) return;
  // The finalisers run now, and may use the host like any other script.
  ++entries_;
  lua_close(main_);
  --entries_;
  main_ = nullptr;
  tenure = nullptr;
  callbacks.clear();
  loaders.clear();
}

void LuaState::RequireNativeStack() const {
  if (StackPosition() < stack_limit_) throw ScriptError("C stack overflow");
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
  PushPointer(lua, &call);
  if (lua_pcall(lua, 1, 0, lua.Handler()) != LUA_OK) ThrowScriptError(lua);
  if (call.error) std::rethrow_exception(call.error);
}

void HostEntry::Prepare(int slots) {
  if (!lua_) throw InvalidOperationError("The Lua environment has been disposed");
  if (!lua_checkstack(lua_, slots + 1)) throw ScriptError("stack overflow");
  if (!state_.IsEntered()) return;
  state_.RequireNativeStack();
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
