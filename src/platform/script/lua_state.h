// What the parts of the binding share. Internal to this folder: nothing else includes Lua's headers.
//
// Lua is built as C++, so its errors unwind like exceptions. Two rules keep the two kinds apart: every C function goes
// through HostFunction, and the host touches Lua only inside Protect or a protected call.
#pragma once

#include <memory>
#include <mutex>
#include <unordered_map>
#include <vector>

#include <lua.hpp>

#include "platform/reflect/type.h"
#include "platform/script/script_environment.h"

namespace Engine {

class LuaCallback;

class LuaState : public std::enable_shared_from_this<LuaState> {
 public:
  LuaState();
  ~LuaState() { Close(); }

  static LuaState& Of(lua_State* lua) { return **static_cast<LuaState**>(lua_getextraspace(lua)); }

  bool IsOpen() const { return main_ != nullptr; }
  // The main thread, with room for `slots` more values. Raises an error once the state is closed.
  lua_State* Main(int slots = LUA_MINSTACK) const {
    if (!main_ || !lua_checkstack(main_, slots)) ThrowUnusable();
    return main_;
  }
  void Close();

  // Keeps the value at `index` alive, until ReleaseLater has been called and Tick or the next Anchor has run.
  int Anchor(lua_State* lua, int index);
  void ReleaseLater(int reference);
  void ReleaseDropped(lua_State* lua);

  // Runs `work(lua)` so that a Lua error arrives as a ScriptError, and a host error as itself.
  void Protect(const std::function<void(lua_State* lua)>& work);

  std::unordered_map<const void*, std::weak_ptr<LuaCallback>> callbacks;  // By function.
  std::vector<ScriptEnvironment::ModuleLoader> loaders;
  int objects = LUA_NOREF;      // Weak: the userdata of each host object that scripts hold.
  int metatables = LUA_NOREF;   // By type.
  int class_types = LUA_NOREF;  // The type of each class table.

 private:
  [[noreturn]] void ThrowUnusable() const;

  lua_State* main_;
  std::mutex dropped_mutex_;
  std::vector<int> dropped_;
};

class StackGuard {
 public:
  explicit StackGuard(lua_State* lua) : lua_(lua), top_(lua_gettop(lua)) {}
  StackGuard(const StackGuard&) = delete;
  StackGuard& operator=(const StackGuard&) = delete;
  ~StackGuard() { lua_settop(lua_, top_); }
  int Top() const { return top_; }

 private:
  lua_State* lua_;
  int top_;
};

// The message handler of every protected call.
int AddTraceback(lua_State* lua);
// Raises the error on top of the stack as a ScriptError.
[[noreturn]] void ThrowScriptError(lua_State* lua);
// Pushes the error being handled, with the script's position.
void PushCurrentError(lua_State* lua);

// Makes a lua_CFunction whose host errors become Lua errors.
template <int (*Function)(lua_State*)>
int HostFunction(lua_State* lua) {
  try {
    return Function(lua);
  } catch (const std::exception&) {
    PushCurrentError(lua);
  }
  return lua_error(lua);
}

// The pointer in a closure's upvalue.
template <class T>
const T& Upvalue(lua_State* lua, int number) {
  return *static_cast<const T*>(lua_touserdata(lua, lua_upvalueindex(number)));
}

inline void PushPointer(lua_State* lua, const void* pointer) { lua_pushlightuserdata(lua, const_cast<void*>(pointer)); }
inline void PushText(lua_State* lua, std::string_view text) { lua_pushlstring(lua, text.data(), text.size()); }

}  // namespace Engine
