// A script's function, with the table that it was read from as the receiver of its member calls. A script's error
// arrives as a ScriptError. A call keeps the function alive, so the script may dispose the wrapper meanwhile.
//
// The typed calls allocate nothing. Without a function the Action forms do nothing, Call gives nothing, and the Func
// forms raise a NullReferenceError.
#pragma once

#include <memory>
#include <optional>
#include <span>
#include <vector>

#include "platform/base/checked.h"
#include "platform/reflect/convert.h"

namespace LuaModule {

using CallResults = std::optional<std::vector<Engine::Value>>;

class LuaFunctionWrapper {
 public:
  LuaFunctionWrapper() = default;
  explicit LuaFunctionWrapper(std::shared_ptr<Engine::Callable> function, std::shared_ptr<Engine::Table> table = {})
      : mFunc(std::move(function)), mTable(std::move(table)) {}

  // False also once its environment has ended.
  explicit operator bool() const { return mFunc && !mFunc->IsReleased(); }
  void Dispose() { *this = {}; }

  CallResults Call(std::span<const Engine::Value> args = {}) const;
  CallResults InstCall(std::span<const Engine::Value> args = {}) const;

  template <class... Args>
  void InvokeAction(Args&&... args) const {
    if (mFunc) InvokeFunc<void>(std::forward<Args>(args)...);
  }
  template <class... Args>
  void InvokeMemberAction(Args&&... args) const {
    InvokeAction(mTable, std::forward<Args>(args)...);
  }
  template <class R, class... Args>
  R InvokeFunc(Args&&... args) const {
    const auto function = mFunc;
    return Engine::CallFunction<R>(Engine::Deref(function, "the Lua function"), std::forward<Args>(args)...);
  }
  template <class R, class... Args>
  R InvokeMemberFunc(Args&&... args) const {
    return InvokeFunc<R>(mTable, std::forward<Args>(args)...);
  }

 private:
  std::shared_ptr<Engine::Callable> mFunc;
  std::shared_ptr<Engine::Table> mTable;
};

}  // namespace LuaModule
