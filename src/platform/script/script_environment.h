// One Lua state with every described type in it; docs/scripting.md shows what scripts see. Main thread only.
//
// Tables and functions come out as Table and Callable values. They may outlive the environment: a function then does
// nothing, using a table raises an InvalidOperationError, and the scripts of another environment see both as nil.
// Dropping one is harmless at any time and on any thread.
#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "platform/base/bytes.h"
#include "platform/base/errors.h"
#include "platform/reflect/callable.h"
#include "platform/reflect/table.h"

namespace Engine {

class LuaState;

// An error raised in a script. The message is Lua's, followed by the stack traceback.
LUMO_ERROR(ScriptError, Error);
// Dispose was refused.
LUMO_ERROR(CallbacksAliveError, InvalidOperationError);

class ScriptEnvironment {
 public:
  // Gives a module's source, or nothing. It may change `name`, which becomes the chunk's name.
  using ModuleLoader = std::function<std::optional<Bytes>(std::string& name)>;

  // A Lua function that the host holds as a delegate. There is one for each function, however often it is held.
  struct Callback {
    int32_t reference;
    std::vector<std::string> types;  // The delegates' signatures.
    std::string created_at;          // The script's call chain when it was first handed over; may be empty.
  };

  // Whether a script is at work, so that what the host does now is done at its call.
  static bool IsAnyRunning();

  ScriptEnvironment();
  ScriptEnvironment(const ScriptEnvironment&) = delete;
  ScriptEnvironment& operator=(const ScriptEnvironment&) = delete;
  // Closes the state even while callbacks are alive.
  ~ScriptEnvironment();

  // `require` asks package.preload and then the loaders, in order. It never searches the disk itself.
  void AddLoader(ModuleLoader loader);
  // Runs source text, never bytecode, and gives its results.
  std::vector<Value> DoString(std::string_view chunk, std::string_view name = "chunk");
  std::shared_ptr<Table> Globals() const;
  std::shared_ptr<Table> NewTable() const;

  // Lets go of the tables and functions that the host has dropped.
  void Tick();
  void CollectGarbage();
  int64_t MemoryBytes() const;

  // Ordered by reference.
  std::vector<Callback> AliveCallbacks() const;
  // Cuts them all loose, and says how many there were. Each is then as if the environment had ended.
  int32_t ReleaseCallbacks();
  // Closes the state. While a callback is alive it raises CallbacksAliveError instead, and changes nothing.
  void Dispose();

 private:
  std::shared_ptr<LuaState> state_;
};

}  // namespace Engine
