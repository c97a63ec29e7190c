/*
 * Calls functions of the scripts' restart module and turns what comes back, or the error, into
 * plain values. Ask runs a small Lua chunk; Tell and CanRestart each read its results in their own
 * way.
 */
#include "app/soft_restart/restart_hooks.h"

#include "core/kit/logging/lumo_log.h"
#include "core/lua/lua_plugin.h"
#include "platform/base/checked.h"

namespace Match3::RestartHooks {
namespace {

using namespace Engine;
using LumoKit::LumoLog;

// The call is pasted into the chunk, so "DropLuaRoots()" runs as "return m.DropLuaRoots()". Only
// the require is guarded by pcall: a module that does not load gives false and a message, while an
// error inside the called function leaves DoString as an exception.
std::vector<Value> Ask(std::string_view chunk_name, std::string_view call) {
  constexpr std::string_view kChunk =
      "local ok, m = pcall(require, 'Bootstrap.soft_restart') if not ok then return false, tostring(m) end return "
      "m.{0}";
  return Deref(LuaModule::LuaPlugin::LuaEnv(), "the Lua environment").DoString(Format(kChunk, call), chunk_name);
}

std::string Tell(std::string_view chunk_name, std::string_view call, std::string_view what) {
  try {
    const std::vector<Value> results = Ask(chunk_name, call);
    // Only an explicit true counts as success. No result at all gives "failed:" with an empty
    // text.
    if (!results.empty() && results[0] == Value(true)) return "ok";
    const std::string message = results.size() > 1 ? results[1].ToString() : "";
    LumoLog::WarningFormat("soft-restart/> lua {0} failed message={1}", what, message);
    return "failed:" + message;
  } catch (const Error& error) {
    LumoLog::WarningFormat("soft-restart/> lua {0} exception, continue native cleanup. {1}", what, error);
    return "exception:" + error.Message();
  }
}

}  // namespace

std::optional<Veto> CanRestart(SoftRestartReason reason) {
  try {
    const std::vector<Value> results = Ask("soft_restart_can", Format("CanRestart('{0}')", reason));
    // Unlike in Tell, no result means consent. A module that fails to load returns false and its
    // message, and so vetoes the restart.
    if (results.empty() || results[0] == Value(true)) return std::nullopt;
    if (results.size() < 2) return Veto{"lua-veto"};
    // A veto whose second result is nil stands, but carries no reason.
    return results[1].IsNil() ? Veto{} : Veto{results[1].ToString()};
  } catch (const Error& error) {
    return Veto{"lua-can-restart-error:" + error.Message()};
  }
}

std::string BeforeRestart(SoftRestartReason reason) {
  return Tell("soft_restart_before", Format("BeforeRestart('{0}')", reason), "before restart");
}

std::string DropLuaRoots() { return Tell("soft_restart_drop_roots", "DropLuaRoots()", "drop roots"); }

}  // namespace Match3::RestartHooks
