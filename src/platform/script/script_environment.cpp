/*
 * Owns one Lua state for the host: fills it with the libraries and the described types, runs
 * source text in it and closes it. Work enters the state through Protect or a HostEntry. The
 * state's list of callbacks holds only weak entries, so a callback lives as long as somebody holds
 * it; Tick clears out the expired ones, and Dispose refuses to close while one is left. The
 * destructor closes without asking.
 */
#include "platform/script/script_environment.h"

#include <algorithm>
#include <cstdio>
#include <cstdlib>

#include "platform/base/log.h"
#include "platform/base/text.h"
#include "platform/script/lua_references.h"
#include "platform/script/lua_values.h"

namespace Engine {
namespace {

// The top is read once, before the loop, because luaL_tolstring pushes each text it makes. The
// text is copied into the line before the pop, after which Lua may free it.
int Print(lua_State* lua) {
  std::string line;
  for (int index = 1, top = lua_gettop(lua); index <= top; ++index) {
    size_t size = 0;
    const char* text = luaL_tolstring(lua, index, &size);
    line.append(index > 1 ? "\t" : "").append(text, size);
    lua_pop(lua, 1);
  }
  Log::Info(line);
  return 0;
}

// Lua's own would destroy the process's statics under the threads that still use them.
int Exit(lua_State* lua) {
  // True gives status 0 and false gives 1; no argument gives 0.
  const lua_Integer status = lua_isboolean(lua, 1) ? !lua_toboolean(lua, 1) : luaL_optinteger(lua, 1, 0);
  // _Exit does not flush the C streams, so buffered output would be lost without this.
  std::fflush(nullptr);
  std::_Exit(static_cast<int>(status));
}

// Follows the protocol of package.searchers: the compiled chunk and a value that `require` passes
// on to it, or a text for the error message if nothing was found.
int SearchLoaders(lua_State* lua) {
  const std::string module = luaL_checkstring(lua, 1);
  // Runs over a copy, so that a loader may add another while it works. Each loader starts from the
  // name as asked for, whatever the one before made of it.
  for (const auto& loader : std::vector(LuaState::Of(lua).loaders)) {
    std::string name = module;
    if (const auto source = loader(name)) {
      LoadChunk(lua, *source, name);
      PushText(lua, name);
      return 2;
    }
  }
  PushText(lua, "no script '" + module + "' in the content");
  return 1;
}

void OpenLibraries(lua_State* lua) {
  luaL_openlibs(lua);
  CloseBackDoors(lua);
  lua_register(lua, "print", HostFunction<Print>);
  lua_getglobal(lua, "os");
  lua_pushcfunction(lua, Exit);
  lua_setfield(lua, -2, "exit");
  lua_getglobal(lua, "package");
  lua_getfield(lua, -1, "searchers");
  lua_pushcfunction(lua, HostFunction<SearchLoaders>);
  // Slot 1, the search of package.preload, stays. Slot 2 is where Lua puts its own search for
  // script files.
  lua_rawseti(lua, -2, 2);
  OpenNamespaces(lua);
}

// The strong pointers keep the callbacks in being while the caller works with them.
std::vector<std::shared_ptr<LuaCallback>> Alive(const LuaState& state) {
  std::vector<std::shared_ptr<LuaCallback>> alive;
  for (const auto& [function, entry] : state.callbacks) {
    if (auto callback = entry.lock()) alive.push_back(std::move(callback));
  }
  std::ranges::sort(alive, {}, &LuaCallback::Number);
  return alive;
}

}  // namespace

bool ScriptEnvironment::IsAnyRunning() { return LuaState::IsAnyEntered(); }

ScriptEnvironment::ScriptEnvironment() : state_(std::make_shared<LuaState>()) { state_->Protect(OpenLibraries); }

ScriptEnvironment::~ScriptEnvironment() { state_->Close(); }

void ScriptEnvironment::AddLoader(ModuleLoader loader) { state_->loaders.push_back(std::move(loader)); }

std::vector<Value> ScriptEnvironment::DoString(std::string_view chunk, std::string_view name) {
  std::vector<Value> results;
  state_->Protect([&](lua_State* lua) {
    LoadChunk(lua, chunk, name);
    lua_call(lua, 0, LUA_MULTRET);
    // The chunk may leave any number of results, and reading them needs free slots of its own.
    luaL_checkstack(lua, LUA_MINSTACK, nullptr);
    // Strings are only borrowed from the stack, so the results are copied out before Protect ends.
    results = Arguments(StackArguments(lua, 1)).ToVector();
  });
  return results;
}

std::shared_ptr<Table> ScriptEnvironment::Globals() const {
  const HostEntry lua(*state_);
  lua_pushglobaltable(lua);
  return std::make_shared<LuaTable>(lua, -1);
}

std::shared_ptr<Table> ScriptEnvironment::NewTable() const {
  const HostEntry lua(*state_);
  lua_newtable(lua);
  return std::make_shared<LuaTable>(lua, -1);
}

void ScriptEnvironment::Tick() {
  if (!state_->IsOpen()) return;
  state_->ReleaseDropped(HostEntry(*state_));
  std::erase_if(state_->callbacks, [](const auto& entry) { return entry.second.expired(); });
}

void ScriptEnvironment::CollectGarbage() {
  if (!state_->IsOpen()) return;
  // A collected host object may drop a callback, whose closure held further host objects.
  size_t before = 0;
  // Repeats while a pass frees callbacks: if 5 are left after the first Tick and 4 after the
  // second, another pass follows, and if that leaves 4 again, it ends. The first Tick keeps
  // callbacks that were already dropped from counting as progress.
  do {
    Tick();
    before = state_->callbacks.size();
    lua_gc(HostEntry(*state_), LUA_GCCOLLECT);
    Tick();
  } while (state_->callbacks.size() < before);
}

int64_t ScriptEnvironment::MemoryBytes() const {
  if (!state_->IsOpen()) return 0;
  const HostEntry lua(*state_);
  // Lua gives whole kilobytes and the remaining bytes apart: 3 and 512 make 3584.
  return int64_t{lua_gc(lua, LUA_GCCOUNT)} * 1024 + lua_gc(lua, LUA_GCCOUNTB);
}

std::vector<ScriptEnvironment::Callback> ScriptEnvironment::AliveCallbacks() const {
  std::vector<Callback> described;
  for (const auto& callback : Alive(*state_)) {
    Callback& entry = described.emplace_back(Callback{callback->Number(), {}, callback->Origin()});
    for (const std::type_info* signature : callback->signatures) entry.types.push_back(CppTypeName(*signature));
  }
  return described;
}

int32_t ScriptEnvironment::ReleaseCallbacks() {
  const auto alive = Alive(*state_);
  for (const auto& callback : alive) callback->Release();
  state_->callbacks.clear();
  if (state_->IsOpen()) state_->tenure = std::make_shared<bool>();
  return static_cast<int32_t>(alive.size());
}

void ScriptEnvironment::Dispose() {
  if (!state_->IsOpen()) return;
  if (state_->IsEntered()) throw InvalidOperationError("The Lua environment cannot be disposed from inside a script");
  if (const size_t alive = Alive(*state_).size()) {
    throw CallbacksAliveError(
        Format("The Lua environment cannot be disposed: the host holds {0} of its callbacks", alive));
  }
  state_->Close();
}

}  // namespace Engine
