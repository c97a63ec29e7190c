/*
 * Times a setter called from Lua through the script API against the same Lua loop in a bare Lua
 * state, then counts the allocations of three prepared chunks. A chunk does its setup once, when
 * DoString runs it, and returns the function that is measured. The types, the world, the mounted
 * content and the sound output are set up before the first chunk runs, because the chunks create
 * objects and load a sound bank.
 */
#include <lua.hpp>

#include "bench/bench.h"
#include "platform/base/vector.h"
#include "platform/reflect/convert.h"
#include "platform/reflect/type_registry.h"
#include "platform/scene/content.h"
#include "platform/scene/world.h"
#include "platform/script/script_environment.h"
#include "platform/vendor/audio/sound_output.h"
#include "script_api/script_api_types.h"

namespace {

using namespace Engine;

// The loop bound written in kMoveLoop. Compare gets it as the number of calls in one run, so the
// two must change together.
constexpr int kCalls = 1000;
// The table and the target are parameters, so the same text runs on the engine's transform and on
// RawMove's userdata.
constexpr const char* kMoveLoop = R"(
  return function(UPerf, transform) for i = 1, 1000 do UPerf.SetLocalPosition(transform, 1.5, 2.5, 3.5) end end)";

// Binds the loop to one transform, so that the measured function takes no arguments and creates no
// object.
constexpr const char* kBindLoop = R"(
  local transform = Engine.SceneObject().Transform
  return function(loop) return function() loop(Match3.UPerf, transform) end end)";

// n runs from 1 to 7 and starts again, as 7 % 7 + 1 is 1. Successive runs thus pass different
// values, and a setter that skips an unchanged value would still have work to do.
constexpr const char* kEverySetter = R"(
  local UPerf, Proxy, n = Match3.UPerf, Match3.Lua.Proxy.EngineProxy, 0
  local object, other = Engine.SceneObject(), Engine.SceneObject()
  local image, group = other:AddComponent(Engine.Image), object:AddComponent(Engine.SortingGroup)
  local sprite, t, box = object:AddComponent(Engine.SpriteRenderer), object.Transform, other.Transform
  return function()
    n = n % 7 + 1
    UPerf.SetPosition(t, n, 2, 3) UPerf.SetLocalPosition(t, n, 2, 3) UPerf.SetScale(t, n, 2, 3)
    UPerf.SetRotate(t, n, 2, 3) UPerf.SetLocalRotate(t, n, 2, 3) UPerf.SetLookForward(t, 0, 0, n, 1)
    UPerf.SetOrder(t, n) UPerf.SetOrderAndLocalPos(t, n, 1, 2, 3)
    UPerf.SetLocalPosAndLocalRotate(t, n, 2, 3, 4, 5) UPerf.SetLocalPosAndRotateZAndScaleX(t, n, 2, 3, 4)
    UPerf.SetLocalPosAndScale(t, n, 2, 3, 4) UPerf.SetRotateZAndLocalScale(t, n, 2, 3)
    UPerf.SetRotateAndLocalScale(t, n, 2, 3, 4, 5) UPerf.SetPositionByTargetAndOffset(t, box, n, 2, 3)
    UPerf.SetPositionByTarget(object, other) UPerf.CopyTranformByTarget(object, other)
    UPerf.SetSizeDelta(box, n, 2) UPerf.SetAnchoredPosition(box, n, 2) UPerf.SetAnchoredPosition3D(box, n, 2, 3)
    UPerf.SetUIPos2DAndRotate(box, n, 2, 3, 4, 5) UPerf.RelAnchoredPosition(t, t, box)
    UPerf.SetImageColor(image, n, 0, 0, 1) UPerf.SetSpriteRendererColor(sprite, n, 0, 0, 1)
    Proxy.Tf_lpXY_lsXY(t, n, 2, 3, 4) Proxy.Tf_SetAsFirstSibling(t)
  end)";

// The strings are interned and the bank is loaded in the outer part, so the measured function only
// uses the results.
constexpr const char* kInternedAudio = R"(
  local Audio, intern, object = LumoKit.AudioExt, Match3.OptimizeLuaGC.CacheString, Engine.SceneObject()
  local tap, group, wood, volume = intern("Play_Tap"), intern("Material"), intern("Wood"), intern("MusicVolume")
  Audio.LoadBank("Sample")
  return function()
    Audio.SetState_NoGC(group, wood) Audio.SetSwitch_NoGC(group, wood, object)
    Audio.SetRTPCValue_NoGC(volume, 50, object) Audio.PostEvent_NoGC(tap, object)
  end)";

constexpr const char* kInternedEvent = R"(
  local key = Match3.OptimizeLuaGC.CacheString("a_key_of_some_length")
  return function()
    Match3.DataCounter.NewEvent(key):AddInteger(key, 12):AddBoolean(key, true):AddStringIndex(key, key):SetFinish()
  end)";

// The same loop in plain Lua, round a C function that checks nothing.
class RawMove {
 public:
  // Leaves three values on the stack for the life of the object: the loop at 1, the table with
  // SetLocalPosition at 2 and the userdata that Move writes to at 3. The call operator relies on
  // these positions.
  RawMove() {
    (void)luaL_dostring(lua_, kMoveLoop);
    lua_newtable(lua_);
    lua_pushcfunction(lua_, Move);
    lua_setfield(lua_, -2, "SetLocalPosition");
    lua_newuserdatauv(lua_, sizeof(Vector3), 0);
  }
  ~RawMove() { lua_close(lua_); }

  // Pushes copies of the function and its two arguments. The call pops them and returns nothing,
  // so the stack is back at three values for the next run.
  void operator()() const {
    for (int index : {1, 2, 3}) lua_pushvalue(lua_, index);
    lua_call(lua_, 2, 0);
  }

 private:
  static int Move(lua_State* lua) {
    const auto number = [lua](int index) { return static_cast<float>(lua_tonumber(lua, index)); };
    *static_cast<Vector3*>(lua_touserdata(lua, 1)) = {number(2), number(3), number(4)};
    return 0;
  }

  lua_State* const lua_ = luaL_newstate();
};

}  // namespace

LUMO_BENCH(script_api, bench) {
  Types().Include(ScriptApi::RegisterScriptApiTypes);
  const World world;
  Resources::Library().Mount(std::make_shared<FolderSource>(LUMO_SOURCE_DIR "/content"));
  SoundOutput::Shared().SetDevice(nullptr);
  ScriptEnvironment lua;

  // Two steps: the first chunk gives a function that takes a loop, and calling that with the loop
  // gives the closure to be timed.
  const auto bind = lua.DoString(kBindLoop)[0].AsFunction();
  const auto loop = CallFunction<Value>(*bind, lua.DoString(kMoveLoop)[0]).AsFunction();
  const RawMove raw;
  bench.Compare("UPerf.SetLocalPosition from Lua", 1.7, [&] { CallFunction(*loop); }, raw, kCalls);

  for (const auto& [name, chunk] :
       {std::pair("the setters: allocations", kEverySetter), std::pair("the _NoGC calls: allocations", kInternedAudio),
        std::pair("an event with interned keys: allocations", kInternedEvent)}) {
    // The chunk's setup runs here, so what it allocates stays out of the count.
    const auto calls = lua.DoString(chunk)[0].AsFunction();
    bench.Allocations(name, 0, [&] { CallFunction(*calls); });
  }
}
