/*
 * Turns a Lua table into JSON in steps, each built on the one before: AddToJsonObject fills an
 * object, ConvertLuaTableToJObject supplies a fresh one, and ConvertLuaTableToJson prints it.
 */
#include "core/lua/lua_utils.h"
#include "platform/base/json.h"
#include "platform/reflect/json_writer.h"

using namespace Engine;

namespace LumoKit {

Json LuaUtils::ConvertLuaTableToJObject(const std::shared_ptr<Table>& table) {
  Json object = Json::object();
  DumpLuaTableToJObject(table, object);
  return object;
}

std::string LuaUtils::ConvertLuaTableToJson(const std::shared_ptr<Table>& table) {
  return DumpJson(ConvertLuaTableToJObject(table));
}

// Fills the caller's object instead of making one; a null table is an error, not an empty object.
void LuaUtils::DumpLuaTableToJObject(const std::shared_ptr<Table>& table, Json& parent) {
  AddToJsonObject(Deref(table, "the table"), parent);
}

}  // namespace LumoKit
