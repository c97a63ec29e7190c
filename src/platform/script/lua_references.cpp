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

}  // namespace

LuaReference::LuaReference(lua_State* lua, int index)
    : state_(LuaState::Of(lua).shared_from_this()),
      address_(lua_topointer(lua, index)),
      reference_(state_->Anchor(lua, index)) {}

void LuaReference::Release() {
  if (reference_ != LUA_NOREF) state_->ReleaseLater(std::exchange(reference_, LUA_NOREF));
}

void LuaReference::ThrowUnusable() const {
  throw InvalidOperationError(reference_ == LUA_NOREF ? "The Lua callback has been released"
                                                      : "The value belongs to another Lua environment");
}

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
  lua_State* lua = state_->Main();
  const StackGuard guard(lua);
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
  const int count = static_cast<int>(arguments.Count());
  lua_State* lua = state_->Main(count + 6);
  // The function may drop the last hold on this object, so nothing below touches a member after the call.
  const StackGuard guard(lua);
  const int handler = guard.Top() + 1;
  lua_pushcfunction(lua, AddTraceback);
  Push(lua);
  for (int i = 0; i < count; ++i) Engine::Push(lua, arguments[i]);
  if (lua_pcall(lua, count, results ? LUA_MULTRET : 0, handler) != LUA_OK) ThrowScriptError(lua);
  if (!results) return;
  if (!lua_checkstack(lua, LUA_MINSTACK)) throw ScriptError("stack overflow");
  for (int index = handler + 1, top = lua_gettop(lua); index <= top; ++index) results->Add(ReadValue(lua, index));
}

std::shared_ptr<Callable> LuaFunction::AsCallback(const std::type_info& signature) {
  lua_State* lua = state_->Main();
  std::shared_ptr<LuaCallback> callback = state_->callbacks[address_].lock();
  if (!callback) {
    const StackGuard guard(lua);
    Push(lua);
    // Not make_shared: the weak entry would keep the memory until the next tick.
    callback.reset(new LuaCallback(lua, -1, origin_));
    state_->callbacks[address_] = callback;
  }
  if (std::ranges::count(callback->signatures, &signature) == 0) callback->signatures.push_back(&signature);
  return callback;
}

}  // namespace Engine
