#include "platform/script/script_syntax.h"

#include "platform/base/text.h"
#include "platform/script/lua_state.h"

namespace Engine {

void CheckScriptSyntax(std::string_view source) try {
  LuaState().Protect([&](lua_State* lua) { LoadChunk(lua, source, ""); });
} catch (const ScriptError& error) {
  // Lua puts the chunk's name and a colon before the line's number, and may go on to quote a text of many lines.
  const std::string fault = Text::Lines(error.Message()).at(0);
  throw FormatError(fault.starts_with(':') ? "line " + fault.substr(1) : fault);
}

}  // namespace Engine
