// Typed access to a script's table. Any use of an empty or disposed wrapper is a NullReferenceError.
#pragma once

#include <string_view>

#include "core/lua/lua_function_wrapper.h"

namespace LuaModule {

class LuaTableWrapper {
 public:
  LuaTableWrapper() = default;
  explicit LuaTableWrapper(std::shared_ptr<Engine::Table> table) : mTable(std::move(table)) {}

  explicit operator bool() const { return mTable != nullptr; }
  const std::shared_ptr<Engine::Table>& Table() const { return mTable; }
  void Dispose() { mTable = nullptr; }
  // The error names the method.
  void CheckTable(std::string_view method_name) const;

  // An absent field is an ArgumentError whose message is "key"; one of another kind is an InvalidCastError.
  LuaTableWrapper GetTable(std::string_view key) const;
  LuaFunctionWrapper GetFunction(std::string_view key) const;
  // Empty unless the field is a function.
  LuaFunctionWrapper FindFunction(std::string_view key) const;

  template <class T = Engine::Value>
  T GetVal(std::string_view key) const {
    return Engine::FromValue<T>(Held("GetVal<T>(string key, out T value)")->Get(key));
  }
  template <class T>
  void SetVal(std::string_view key, T&& value) const {
    Held("SetVal")->Set(key, Engine::ToValue(std::forward<T>(value)));
  }
  std::vector<Engine::Value> GetAllKeys() const;
  void SetMetaTable(const LuaTableWrapper& meta_table) const;

 private:
  // A copy, since a metamethod may dispose the wrapper.
  std::shared_ptr<Engine::Table> Held(std::string_view method_name) const;
  Engine::Value Present(std::string_view key) const;

  std::shared_ptr<Engine::Table> mTable;
};

}  // namespace LuaModule
