/*
 * Measures calls between Lua and the host in both directions, and what idle objects cost in a
 * frame. For the calls, the engine and a bare Lua state run the same Lua source, so the difference
 * lies in how each side is bound. The frame times come from worlds built afresh for each
 * measurement, with and without objects.
 */
#include <lua.hpp>

#include "bench/bench.h"
#include "platform/reflect/describe.h"
#include "platform/scene/scene_object.h"
#include "platform/scene/scene_types.h"
#include "platform/scene/world.h"
#include "platform/script/script_environment.h"

namespace {

using namespace Engine;

// The loop bound written in kCallLoop; the two must change together.
constexpr int kCalls = 1000;
constexpr const char* kCallLoop = "return function(mover) for i = 1, 1000 do mover:Move(1.5, 2.5, 3.5) end end";
constexpr const char* kCallback = "return function(x, y) end";

struct Mover : Component {
  void Move(float x, float y, float z) { position = {x, y, z}; }
  Vector3 position;
};

// Plain Lua, with a userdata whose one method checks nothing.
class RawLua {
 public:
  // Leaves only the userdata on the stack, at index 1, where CallLoop expects it. luaL_ref pops
  // each compiled function and keeps it in the registry.
  RawLua() : lua_(luaL_newstate()) {
    (void)luaL_dostring(lua_, kCallLoop);
    loop_ = luaL_ref(lua_, LUA_REGISTRYINDEX);
    (void)luaL_dostring(lua_, kCallback);
    callback_ = luaL_ref(lua_, LUA_REGISTRYINDEX);
    lua_newuserdatauv(lua_, sizeof(Vector3), 0);
    lua_newtable(lua_);
    lua_pushcfunction(lua_, Move);
    lua_setfield(lua_, -2, "Move");
    // The metatable becomes its own __index: a userdata has no fields, so mover:Move is looked up
    // in this table.
    lua_pushvalue(lua_, -1);
    lua_setfield(lua_, -2, "__index");
    lua_setmetatable(lua_, -2);
  }
  ~RawLua() { lua_close(lua_); }

  void CallLoop() const {
    lua_rawgeti(lua_, LUA_REGISTRYINDEX, loop_);
    lua_pushvalue(lua_, 1);
    lua_call(lua_, 1, 0);
  }

  // Asks for no results, so after a successful call only the userdata is left on the stack.
  void CallBack(int x, float y) const {
    lua_rawgeti(lua_, LUA_REGISTRYINDEX, callback_);
    lua_pushinteger(lua_, x);
    lua_pushnumber(lua_, y);
    Bench::Keep(lua_pcall(lua_, 2, 0, 0));
  }

 private:
  static int Move(lua_State* lua) {
    const auto number = [lua](int index) { return static_cast<float>(lua_tonumber(lua, index)); };
    *static_cast<Vector3*>(lua_touserdata(lua, 1)) = {number(2), number(3), number(4)};
    return 0;
  }

  lua_State* lua_;
  int loop_;
  int callback_;
};

void RegisterMover(TypeRegistry& types) {
  types.Include(RegisterSceneTypes);
  types.Class<Mover, Component>("Bench.Mover").Method<&Mover::Move>("Move");
}

// The first two frames run before the clock starts, so what they do for newly created objects is
// not timed. With 0 objects the same code times an empty world, which serves as the floor.
double IdleFrames(int objects) {
  const World world;
  for (int i = 0; i < objects; ++i) SceneObject::Create()->AddComponent<Mover>();
  World::RunFrame();
  World::RunFrame();
  return Bench::Seconds([] {
    for (int i = 0; i < 1000; ++i) World::RunFrame();
  });
}

}  // namespace

LUMO_BENCH(script, bench) {
  Types().Include(RegisterMover);
  const World world;
  ScriptEnvironment lua;
  const RawLua raw;
  const Value mover = ToValue(SceneObject::Create()->AddComponent<Mover>());
  const auto loop = lua.DoString(kCallLoop)[0].AsFunction();
  // Wraps the Lua function as a callable with C++ argument types, so the timed call includes
  // handing an int and a float over to Lua.
  const auto callback = FromValue<Action<int32_t, float>>(lua.DoString(kCallback)[0]);

  const auto call_loop = [&] { CallFunction(*loop, mover); };
  bench.Compare("Lua calls a method with three floats", 2.0, call_loop, [&] { raw.CallLoop(); }, kCalls);
  bench.Allocations("Lua calls a method: allocations", 0, call_loop);
  bench.Compare("the host calls Lua", 1.3, [&] { callback(1, 2.5f); }, [&] { raw.CallBack(1, 2.5f); });
}

LUMO_BENCH(scene, bench) {
  Types().Include(RegisterMover);
  bench.CompareTimes(
      "1,000 frames with 10,000 idle objects", 1.5, [] { return IdleFrames(10'000); }, [] { return IdleFrames(0); });
}
