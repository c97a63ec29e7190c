/*
 * Reads and changes the held table, checking first that there is one. GetTable and GetFunction go
 * through Present, which turns nil into an error, while FindFunction answers with an empty
 * wrapper. Functions leave with this table as their receiver.
 */
#include "core/lua/lua_table_wrapper.h"

using namespace Engine;

namespace LuaModule {

void LuaTableWrapper::CheckTable(std::string_view method_name) const {
  if (!mTable) throw NullReferenceError(std::string(method_name) + ": the wrapper holds no Lua table");
}

std::shared_ptr<Table> LuaTableWrapper::Held(std::string_view method_name) const {
  CheckTable(method_name);
  return mTable;
}

Value LuaTableWrapper::Present(std::string_view key) const {
  Value value = GetVal(key);
  // Only nil counts as absent; a field that holds false passes, and the conversion that follows
  // judges its kind.
  if (value.IsNil()) throw ArgumentError("key");
  return value;
}

LuaTableWrapper LuaTableWrapper::GetTable(std::string_view key) const {
  return LuaTableWrapper(Present(key).AsTable());
}

LuaFunctionWrapper LuaTableWrapper::GetFunction(std::string_view key) const {
  return LuaFunctionWrapper(Present(key).AsFunction(), mTable);
}

LuaFunctionWrapper LuaTableWrapper::FindFunction(std::string_view key) const {
  // This read can still raise an error, for an empty wrapper or from a metamethod.
  const Value value = GetVal(key);
  return value.Kind() == ValueKind::Function ? LuaFunctionWrapper(value.AsFunction(), mTable) : LuaFunctionWrapper();
}

std::vector<Value> LuaTableWrapper::GetAllKeys() const {
  std::vector<Value> keys;
  for (const auto& [key, value] : Held("GetAllKeys")->Entries()) keys.push_back(key);
  return keys;
}

void LuaTableWrapper::SetMetaTable(const LuaTableWrapper& meta_table) const {
  // An empty argument is not rejected: its null table is passed on.
  Held("SetMetaTable")->SetMetatable(meta_table.mTable);
}

}  // namespace LuaModule
