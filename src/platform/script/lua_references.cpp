#include "platform/script/lua_references.h"

#include <algorithm>

#include "platform/base/format.h"
#include "platform/script/lua_values.h"

namespace Engine {
namespace {

// The value must not go on borrowing from a stack that is about to be cleared.
Value KeepValue(lua_State* lua, int index) {
  const Value borrowed = ReadValue(lua, index);
  return Value(borrowed);
}

// Calls the function on top of the stack.
[[gnu::always_inline]] inline void PushAndCall(const HostEntry& lua, Arguments arguments, int results) {
  const int count = static_cast<int>(arguments.Count());
  for (int i = 0; i < count; ++i) Push(lua, arguments[i]);
  if (lua_pcall(lua, count, results, lua.Handler()) != LUA_OK) ThrowScriptError(lua);
}

// Keeps the function below its results, for the message about a wrong one.
[[gnu::noinline]] void CallForResults(const HostEntry& lua, Arguments arguments, Results& results) {
  const int function = lua_gettop(lua);
  lua_pushvalue(lua, function);
  PushAndCall(lua, arguments, results.wanted);
  if (!lua_checkstack(lua, LUA_MINSTACK)) throw ScriptError("stack overflow");
  try {
    for (int index = function + 1, top = lua_gettop(lua); index <= top; ++index) results.Add(ReadValue(lua, index));
  } catch (const Error& error) {
    lua_Debug place;
    lua_pushvalue(lua, function);
    lua_getinfo(lua, ">S", &place);
    throw ScriptError(
        Format("{0}:{1}: bad result of this function: {2}", place.short_src, place.linedefined, error.Message()));
  }
}

}  // namespace

LuaReference::LuaReference(lua_State* lua, int index)
    : state_(LuaState::Of(lua).shared_from_this()),
      address_(lua_topointer(lua, index)),
      reference_(state_->Anchor(lua, index)) {}

void LuaReference::Release() {
  if (reference_ != LUA_NOREF) state_->ReleaseLater(std::exchange(reference_, LUA_NOREF));
}

void LuaReference::ThrowForeign() { throw InvalidOperationError("The value belongs to another Lua environment"); }

Value LuaTable::Get(const Value& key) const {
  Value value;
  state_->Protect([&](lua_State* lua) {
    Push(lua);
    Engine::Push(lua, key);
    lua_gettable(lua, 1);
    value = KeepValue(lua, -1);
  });
  return value;
}

void LuaTable::Set(const Value& key, const Value& value) {
  state_->Protect([&](lua_State* lua) {
    Push(lua);
    Engine::Push(lua, key);
    Engine::Push(lua, value);
    lua_settable(lua, 1);
  });
}

int64_t LuaTable::Length() const {
  const HostEntry lua(*state_);
  Push(lua);
  return static_cast<int64_t>(lua_rawlen(lua, -1));
}

std::vector<Table::Entry> LuaTable::Entries() const {
  std::vector<Entry> entries;
  state_->Protect([&](lua_State* lua) {
    Push(lua);
    for (lua_pushnil(lua); lua_next(lua, 1); lua_pop(lua, 1))
      entries.emplace_back(ReadValue(lua, -2), ReadValue(lua, -1));
  });
  return entries;
}

void LuaTable::SetMetatable(const std::shared_ptr<Table>& metatable) {
  state_->Protect([&](lua_State* lua) {
    Push(lua);
    Engine::Push(lua, metatable);
    lua_setmetatable(lua, 1);
  });
}

void LuaFunction::Invoke(Arguments arguments, Results* results) {
  if (IsGone()) return;
  HostEntry lua(*state_, static_cast<int>(arguments.Count()) + 6);
  lua_rawgeti(lua, LUA_REGISTRYINDEX, Number());
  // From here on a script may drop the last hold on this object, so nothing below touches a member.
  if (results) return CallForResults(lua, arguments, *results);
  PushAndCall(lua, arguments, 0);
  lua.SetBalanced();
}

std::shared_ptr<Callable> LuaFunction::AsCallback(const std::type_info& signature) {
  if (IsGone()) return shared_from_this();
  const HostEntry lua(*state_);
  std::shared_ptr<LuaCallback> callback = state_->callbacks[address_].lock();
  if (!callback) {
    Push(lua);
    // Not make_shared: the weak entry would keep the memory until the next tick.
    callback.reset(new LuaCallback(lua, -1, origin_));
    state_->callbacks[address_] = callback;
  }
  if (std::ranges::count(callback->signatures, &signature) == 0) callback->signatures.push_back(&signature);
  return callback;
}

}  // namespace Engine
