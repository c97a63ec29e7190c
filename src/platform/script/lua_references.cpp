#include "platform/script/lua_references.h"

#include <algorithm>

#include "platform/script/lua_values.h"

namespace Engine {
namespace {

// The value must not go on borrowing from a stack that is about to be cleared.
Value KeepValue(lua_State* lua, int index) {
  const Value borrowed = ReadValue(lua, index);
  return Value(borrowed);
}

[[gnu::noinline]] void ReadResults(lua_State* lua, int first, Results& results) {
  if (!lua_checkstack(lua, LUA_MINSTACK)) throw ScriptError("stack overflow");
  for (int index = first, top = lua_gettop(lua); index <= top; ++index) results.Add(ReadValue(lua, index));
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
  const int count = static_cast<int>(arguments.Count());
  HostEntry lua(*state_, count + 5);
  lua_rawgeti(lua, LUA_REGISTRYINDEX, Number());
  // From here on a script may drop the last hold on this object, so nothing below touches a member.
  for (int i = 0; i < count; ++i) Engine::Push(lua, arguments[i]);
  if (lua_pcall(lua, count, results ? LUA_MULTRET : 0, lua.Handler()) != LUA_OK) ThrowScriptError(lua);
  results ? ReadResults(lua, lua.Handler() + 1, *results) : lua.SetBalanced();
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
