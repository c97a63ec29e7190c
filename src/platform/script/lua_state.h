// What the parts of the binding share. Internal to this folder: nothing else includes Lua's headers.
//
// Lua is built as C++, so its errors unwind like exceptions. Two rules keep the two kinds apart: whatever may raise
// a host error goes through HostFunction, and the host touches Lua only inside Protect or a protected call.
#pragma once

#include <algorithm>
#include <memory>
#include <mutex>
#include <unordered_map>
#include <vector>

#include <lua.hpp>

#include "platform/reflect/type.h"
#include "platform/script/script_environment.h"

namespace Engine {

class Loan;
class LuaCallback;

class LuaState : public std::enable_shared_from_this<LuaState> {
 public:
  LuaState();
  ~LuaState();

  static LuaState& Of(lua_State* lua) { return **static_cast<LuaState**>(lua_getextraspace(lua)); }

  bool IsOpen() const { return main_ != nullptr; }
  bool IsEntered() const { return entries_ > 0; }
  static bool IsAnyEntered() { return std::ranges::any_of(all_, &LuaState::IsEntered); }
  void Close();
  // Raises "C stack overflow" well before the thread's stack is used up. Lua's own limit counts the calls of one chain
  // of coroutines, and the count goes back to the main thread's whenever the host calls a script.
  void RequireNativeStack() const;

  // Keeps the value at `index` alive, until ReleaseLater has been called and Tick or the next Anchor has run.
  int Anchor(lua_State* lua, int index);
  void ReleaseLater(int reference);
  void ReleaseDropped(lua_State* lua);

  // Runs `work(lua)` so that a Lua error arrives as a ScriptError, and a host error as itself.
  void Protect(const std::function<void(lua_State* lua)>& work);

  std::unordered_map<const void*, std::weak_ptr<LuaCallback>> callbacks;  // By function.
  std::shared_ptr<const void> tenure = std::make_shared<bool>();          // See Table::Tenure.
  std::vector<ScriptEnvironment::ModuleLoader> loaders;
  int objects = LUA_NOREF;      // Weak: the userdata of each host object that scripts hold.
  int metatables = LUA_NOREF;   // By type.
  int class_types = LUA_NOREF;  // The type of each class table.
  const Loan* loan = nullptr;   // The innermost.

 private:
  friend class HostEntry;

  lua_State* main_;
  const uintptr_t stack_limit_;
  int entries_ = 0;
  static inline std::vector<const LuaState*> all_;
  std::mutex dropped_mutex_;
  std::vector<int> dropped_;
};

// The host's turn on the main thread's stack, which is put back as it was afterwards. Raises an error once the state is
// closed. Between turns the stack holds just the message handler, so the usual call, from the frame loop into a script,
// has nothing to check or push first.
class HostEntry {
 public:
  // Makes room for `slots` values.
  explicit HostEntry(LuaState& state, int slots = LUA_MINSTACK) : state_(state), lua_(state.main_) {
    if (!lua_ || state.IsEntered() || slots >= LUA_MINSTACK) Prepare(slots);
    ++state.entries_;
  }
  HostEntry(const HostEntry&) = delete;
  HostEntry& operator=(const HostEntry&) = delete;
  ~HostEntry() {
    --state_.entries_;
    if (!balanced_ || state_.IsEntered()) Restore();
  }

  operator lua_State*() const { return lua_; }
  // The index of the message handler. What the host pushes lies above it.
  int Handler() const { return handler_; }
  // Promises that all that was pushed has been popped.
  void SetBalanced() { balanced_ = true; }

 private:
  void Prepare(int slots);
  void Restore();

  LuaState& state_;
  lua_State* const lua_;
  int handler_ = 1;
  bool balanced_ = false;
};

class StackGuard {
 public:
  explicit StackGuard(lua_State* lua) : lua_(lua), top_(lua_gettop(lua)) {}
  StackGuard(const StackGuard&) = delete;
  StackGuard& operator=(const StackGuard&) = delete;
  ~StackGuard() { lua_settop(lua_, top_); }

 private:
  lua_State* lua_;
  int top_;
};

// lua_back_doors.cpp: takes from the standard library what could corrupt the host.
void CloseBackDoors(lua_State* lua);

// Raises the error on top of the stack as a ScriptError.
[[noreturn]] void ThrowScriptError(lua_State* lua);
// Compiles source text, never bytecode, and pushes the function. Raises ScriptError.
void LoadChunk(lua_State* lua, std::string_view chunk, std::string_view name);
// Pushes the error being handled, with the script's position.
void PushCurrentError(lua_State* lua);

// Makes a lua_CFunction whose host errors become Lua errors.
template <int (*Function)(lua_State*)>
[[gnu::noinline]] int HostFunction(lua_State* lua) {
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
