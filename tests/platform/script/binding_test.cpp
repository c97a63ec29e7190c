/*
 * Tests the binding between host types and Lua, from member access and overloads to errors,
 * callbacks, garbage collection and disposal. RegisterTypes describes a small shop to the type
 * registry, and the fixture puts one Bag into the script global "bag" that most tests share
 * between both sides. Scripts check their own view with assert, while the host side reads the same
 * bag through TheBag or compares the text of a script error. Chunks carry the name "test", so
 * messages begin with "test:" and a line, and the line breaks in a chunk matter.
 */
#include "platform/base/list.h"
#include "platform/base/ordered_map.h"
#include "platform/reflect/describe.h"
#include "tests/support/allocation_counter.h"
#include "tests/support/scene/scene_test.h"

namespace Engine {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;

// One byte wide, so a script that assigns 256 gets an error.
enum class Size : uint8_t { Small = 1, Large = 200 };
LUMO_ENUM_NAMES(Size, Small, Large)

struct Item {
  virtual ~Item() = default;
  std::optional<std::string> label;
  uint64_t id = 0;
  Size size = Size::Small;
};

struct Bag : Item {
  // Writes taken only if the index lies below the size. A script does not pass taken but gets it
  // as a second result: with the numbers 4, 5 and 6, TryTake(2) returns true and 6.
  bool TryTake(int32_t index, int32_t& taken) const {
    return index < std::ssize(numbers) && (taken = numbers[index], true);
  }
  // Together with Unwatch this is bound as the event "Watched", which feeds the same listeners as
  // Changed.
  void Watch(const Action<int32_t>& listener) { changed.Add(listener); }
  void Unwatch(const Action<int32_t>& listener) { changed.Remove(listener); }

  std::vector<int32_t> numbers;
  // Can be null, unlike numbers: a script reads nil from it until something is assigned.
  List<std::shared_ptr<Item>> items;
  OrderedMap<std::string, float> weights;
  Event<int32_t> changed;
  std::shared_ptr<Event<int32_t>> shared;
  Delegate<std::string(const std::string&)> rename;
  int32_t secret = 0;
};

struct Bell : Component {
  // Rings in each frame and passes itself, so a listener can destroy the bell while it is still
  // ringing.
  void Update() override { rung.Invoke(*this); }
  Event<Ref<Bell>> rung;
  std::vector<int32_t> tones;
};

void RegisterTypes(TypeRegistry& types) {
  types.Enum<Size>("Shop.Item.Size");
  types.Class<Item>("Shop.Item")
      .Constructor<>()
      .Field<&Item::label>("Label")
      .Field<&Item::id>("Id")
      .Field<&Item::size>("Size");
  // HostOnly applies to the field before it, so scripts can neither read Secret nor set it from a
  // table. The three functions named Kind are overloads chosen by argument: 1 takes the integer
  // one, 1.5 the float one, and a bag the one for Item. The default belongs to that last one, so
  // Kind(bag) returns "item!".
  types.Class<Bag, Item>("Shop.Bag")
      .Constructor<>()
      .Field<&Bag::numbers>("Numbers")
      .Field<&Bag::items>("Items")
      .Field<&Bag::weights>("Weights")
      .Field<&Bag::changed>("Changed")
      .Field<&Bag::shared>("Shared")
      .Field<&Bag::rename>("Rename")
      .Field<&Bag::secret>("Secret")
      .HostOnly()
      .Event<&Bag::Watch, &Bag::Unwatch>("Watched")
      .Method<&Bag::TryTake>("TryTake")
      .Method<[](const Bag& bag, const Action<>& first) { return first(), bag.numbers.size(); }>("CountAfter")
      .Static<[](int32_t) { return "integer"; }>("Kind")
      .Static<[](float) { return "float"; }>("Kind")
      .Static<[](const Item&, std::string_view more) { return "item" + std::string(more); }>("Kind")
      .Defaults("!")
      .Static<[](std::string_view, Arguments rest) { return rest.Count(); }>("CountRest")
      .Static<[](const Value& any) { return any; }>("Echo");
  // TonesOfBoth takes the same type twice, so that a call with one bell shows that the missing
  // second is reported by its number.
  types.Class<Bell, Component>("Shop.Bell")
      .Field<&Bell::rung>("Rung")
      .Field<&Bell::tones>("Tones")
      .Static<[](Ref<Bell> first, Ref<Bell> last) { return std::pair(first->tones, last->tones); }>("TonesOfBoth");
}

class BindingTest : public Testing::SceneTest {
 protected:
  BindingTest() : SceneTest({RegisterTypes}) { RunLua("bag = Shop.Bag()"); }
  // Looks the global up at each call, so it follows what scripts assign. The result shares
  // ownership and keeps the bag alive, so tests about collection hold a weak pointer instead.
  std::shared_ptr<Bag> TheBag() { return FromValue<std::shared_ptr<Bag>>(RunLua("return bag")); }
};

TEST_F(BindingTest, AScriptBuildsClonesAndDestroysAScene) {
  // Host lists count from 0, so tones[1] is the 5. The listener destroys the copied tree during
  // the bell's own Update, while the original bell has no listener and rings on.
  RunLua(R"(
    local tower = Engine.SceneObject("tower")
    Engine.SceneObject("bell", tower.Transform):AddComponent(Shop.Bell).Tones = {3, 5}
    copy = Engine.Object.Instantiate(tower)
    bell = copy:GetComponentInChildren("Bell")
    tones = bell.Tones
    assert(tones[1] == 5 and bell.Transform.Parent == copy.Transform and typeof(bell) == typeof(Shop.Bell))
    bell.Rung:AddListener(function(self)
      assert(rawequal(self, bell))
      Engine.Object.DestroyImmediate(copy)
    end))");
  StepFrames(2);

  EXPECT_FALSE(RunLua("return Engine.Object.IsAlive(bell)").AsBool());
  EXPECT_THAT(LuaErrorOf("return bell.Name"),
              HasSubstr("test:1: NullReferenceError: cannot get 'Engine.Component.Name': "
                        "the Shop.Bell has been destroyed"));
  // The list belongs to the bell, so a script that kept it is refused as well.
  EXPECT_THAT(LuaErrorOf("tones:Add(1)"), HasSubstr("has been destroyed"));
  // The listener must have been released together with the bell it was added to.
  EXPECT_THAT(Lua().AliveCallbacks(), ElementsAre());
}

TEST_F(BindingTest, ANewObjectIsNotTakenForTheDestroyedOneWhosePlaceItHas) {
  RunLua("function keep(bell) former, latest = latest, bell end");
  const auto keep = FromValue<Action<Value>>(RunLua("return keep"));
  // Emplacing again destroys the first bell and builds the second in the same memory. The address
  // cannot tell them apart, so the script's value for the first must go by its handle.
  std::optional<Bell> place;
  for (int i = 0; i < 2; ++i) keep(Value::Handled(ClassType<Bell>(), &place.emplace(), place->GetHandle()));
  EXPECT_TRUE(RunLua("return not Engine.Object.IsAlive(former) and Engine.Object.IsAlive(latest)").AsBool());
}

TEST_F(BindingTest, MembersBehaveAsDocumented) {
  // Covers what a script author relies on. Strings keep an embedded zero, so "a\0b" has length 3.
  // Inserting 5 at index 1 of 4, 6 gives 4, 5, 6. An entry of a map may be removed during a loop
  // over it: "gone" is removed at the first key and not visited, so only two letters are seen. A
  // nil among variable arguments counts, which makes 18.
  RunLua(R"(
    assert(bag.Label == nil and bag.Items == nil)
    bag.Label, bag.Id, bag.Size = "a\0b", 0xFFFFFFFFFFFFFFFF, "Large"
    assert(#bag.Label == 3 and bag.Id == 0xFFFFFFFFFFFFFFFF and bag.Size == Shop.Item.Size.Large)

    bag.Numbers:AddRange({4, 6})
    bag.Numbers:Insert(1, 5)
    local seen = ""
    for i, n in pairs(bag.Numbers) do seen = seen .. i .. "=" .. n .. " " end
    assert(seen == "0=4 1=5 2=6 " and #bag.Numbers == 3 and rawequal(bag.Numbers, bag.Numbers))
    local ok, taken = bag:TryTake(2)
    assert(ok and taken == 6)

    bag.Items = {{Id = 7}, Shop.Bag()}
    assert(bag.Items[0].Id == 7 and bag.Items[1].Numbers.Count == 0)

    bag.Weights.z, bag.Weights.a = 1, 2
    bag.Weights:Add("gone", 3)
    seen = ""
    for key in pairs(bag.Weights) do seen = seen .. key; bag.Weights:Remove("gone") end
    assert(#seen == 2 and bag.Weights.missing == nil)

    assert(Shop.Bag.Kind(1) == "integer" and Shop.Bag.Kind(1.5) == "float" and Shop.Bag.Kind(bag) == "item!")
    assert(Engine.Mathf.Clamp(0.5, 0, 1) == 0.5 and Engine.Mathf.Clamp(3, 0, 2.5) == 2.5)
    assert(Shop.Bag.CountRest("x", 1, nil, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12, 13, 14, 15, 16, 17, {}) == 18)
    for _, value in ipairs({{}, print, coroutine.create(print), io.stdout, bag}) do assert(Shop.Bag.Echo(value) == value) end

    local v = Engine.Vector3(1, 2)
    v.z = 3
    assert(2 * v - v == Engine.Vector3(1, 2, 3) and (-v).x == -1 and tostring(v) == '(1.00, 2.00, 3.00)'))");
  // Script integers are signed, so the script sees this id as -1, yet the 64 bits arrive
  // unchanged.
  EXPECT_EQ(TheBag()->id, UINT64_MAX);
  EXPECT_THAT(TheBag()->numbers, ElementsAre(4, 5, 6));
}

TEST_F(BindingTest, ListsMapsAndEventsAreEditedInPlace) {
  // The list goes from 1, 2, 3, 2 to 9, 2, 3, 2, and Remove takes only the first 2, which leaves
  // 9, 3, 2. The map may hold a key named "Count" without hiding its own Count. A listener added
  // twice and removed once is heard once, so heard is 1.
  RunLua(R"(
    local numbers, weights = bag.Numbers, bag.Weights
    numbers:AddRange({1, 2, 3, 2})
    numbers[0] = 9
    assert(numbers:Remove(2) and not numbers:Remove(1) and numbers:IndexOf(2) == 2)

    weights:Set("Count", 5)
    local found, weight = weights:TryGetValue("Count")
    assert(found and weight == 5 and weights.Count == 1 and weights.Values[0] == 5 and not weights:TryGetValue("b"))
    weights:Clear()
    assert(weights.Count == 0)

    local heard = 0
    local function hear(n) heard = heard + n end
    bag.Changed:AddListener(hear)
    bag.Changed:AddListener(hear)
    bag.Changed:RemoveListener(hear)
    bag.Changed:Invoke(1)
    bag.Changed:RemoveAllListeners()
    bag.Changed:Invoke(10)
    assert(heard == 1))");
  EXPECT_THAT(TheBag()->numbers, ElementsAre(9, 3, 2));
}

TEST_F(BindingTest, AWrongUseIsAnErrorThatNamesTheMemberAndTheArgument) {
  // Each pair is a chunk and a part of the message it must cause. The wrong argument is named by
  // its number, without counting self, and TryTake takes one because its second parameter is a
  // result. The endless nesting and the path with 500000 repeats must run into a limit and end as
  // errors too.
  const std::pair<const char*, const char*> cases[] = {
      {"bag:TryTake('x')", "bad argument #1 to 'Shop.Bag.TryTake': expected an integer, got a string"},
      {"bag:TryTake(1.5)", "expected an integer, got 1.5"},
      {"bag:TryTake(1 << 40)", "expected an integer from -2147483648 to 2147483647"},
      {"bag:TryTake()", "got nil"},
      {"bag:TryTake(1, 2)", "takes 1 arguments, got 2"},
      {"bag.TryTake(1)", "bad self for 'Shop.Bag.TryTake'"},
      {"bag.TryTake(io.stdout, 1)", "bad self"},
      {"bag.TryTake(Shop.Item(), 1)", "expected Shop.Bag, got Shop.Item"},
      {"Shop.Bag.Kind(true)",
       "no overload of 'Shop.Bag.Kind' takes (a boolean), only (integer) or (number) or (Shop.Item, string?)"},
      {"bag.Size = 256", "cannot set 'Shop.Item.Size'"},
      {"bag.Changed = nil", "read-only"},
      {"bag.Items = {{Secret = 1}}", "has no field 'Secret'"},
      {"return bag.Secret", "Shop.Bag has no member 'Secret'"},
      {"return bag.Numbers[0]", "OutOfRangeError"},
      {"return bag.Numbers.Cuont", "has no member 'Cuont'"},
      {"bag.Numbers.Add(bag.Weights, 1)", "expected a list"},
      {"return Shop.Bag.Nope", "has no static member 'Nope'"},
      {"Engine.Transform()", "has no constructor"},
      {"Engine.SceneObject():AddComponent(Shop.Bag)", "is not a component"},
      {"local o = Engine.SceneObject() while true do o = Engine.SceneObject('o', o.Transform) end", "nested"},
      {"local t = Engine.SceneObject().Transform Engine.SceneObject('b', t) t:Find(('b/../'):rep(500000))", "steps"},
      {"Engine.SceneObject():AddComponent(nil)", "bad argument #1 to 'Engine.SceneObject.AddComponent'"},
      {"Shop.Bell.TonesOfBoth(Engine.SceneObject():AddComponent(Shop.Bell))",
       "bad argument #2 to 'Shop.Bell.TonesOfBoth': expected Shop.Bell, got nil"},
      {"bag:CountAfter()", "bad argument #1 to 'Shop.Bag.CountAfter': The callback is not set"},
      {"bag.Numbers:Insert(0, 'x')", "bad argument #2 to 'List.Insert': expected an integer, got a string"},
      {"bag.Numbers:Sort(coroutine.create(print))", "expected a function, got a coroutine or userdata"},
      {"bag.Shared = Engine.SceneObject():AddComponent(Shop.Bell).Rung",
       "got one whose listeners take other arguments"},
  };
  for (const auto& [chunk, message] : cases) EXPECT_THAT(LuaErrorOf(chunk), HasSubstr(message)) << chunk;
}

TEST_F(BindingTest, AddingAMisspeltFunctionLeavesAWarningWithItsLine) {
  // One call to a line, so the warnings can be told apart by their numbers. The misspelt name is
  // an unset global and therefore nil. Adding nil warns, removing it does not.
  RunLua("bag.Changed:AddListener(nil)\nbag.Watched:AddListener(onTypo)\nbag.Changed:RemoveListener(onTypo)");
  EXPECT_TRUE(log.Contains("test:1: 'Event.AddListener' got nil"));
  EXPECT_TRUE(log.Contains("test:2: 'Engine.EventAccessor.AddListener' got nil"));
  EXPECT_FALSE(log.Contains("test:3"));
}

TEST_F(BindingTest, EndlessRecursionIsAnOrdinaryError) {
  // Three ways to recurse through native code: a listener that invokes its own event, sixty nested
  // gsub callbacks inside a new coroutine for each round, and 30000 coroutines of which each
  // closes the one before it. Each must end in a Lua error before the native stack runs out.
  for (const char* chunk : {"local function f() bag.Changed:Invoke(1) end bag.Changed:AddListener(f) f()",
                            R"(local event = Shop.Bag().Changed
                               local function nest(depth)
                                 if depth == 0 then event:Invoke(1) end
                                 string.gsub("x", ".", function() nest(depth - 1) end)
                               end
                               event:AddListener(function() coroutine.wrap(nest)(60) end)
                               event:Invoke(1))",
                            R"(local last = coroutine.create(print)
                               for _ = 1, 30000 do
                                 local former = last
                                 last = coroutine.create(function()
                                   local _ <close> = setmetatable({}, { __close = function() assert(coroutine.close(former)) end })
                                   coroutine.yield()
                                 end)
                                 coroutine.resume(last)
                               end
                               assert(coroutine.close(last)))"}) {
    EXPECT_THAT(LuaErrorOf(chunk), HasSubstr("stack overflow")) << chunk;
  }
}

TEST_F(BindingTest, TheStandardLibraryLoadsNoBytecodeAndReachesNothingNative) {
  // The helper takes a pattern followed by the results of a call, which must be a failure whose
  // message matches. Compiled chunks are refused by load, loadfile and dofile alike. The hook then
  // looks at the native functions that run during a few calls and must get neither the function
  // nor its locals.
  RunLua(R"(
    local function refused(why, ok, message) assert(not ok and message:find(why), message) end
    local bytecode, path = string.dump(function() end), Engine.Application.PersistentDataPath .. "/dumped"
    io.open(path, "wb"):write(bytecode):close()
    refused("binary chunk", load(bytecode, "name", "b"))
    refused("binary chunk", loadfile(path))
    refused("binary chunk", pcall(dofile, path))
    assert(select(2, debug.getupvalue(dofile, 2)) == loadfile)
    for _, native in ipairs({ bag.TryTake, load, loadfile, debug.getupvalue, debug.setupvalue, debug.getinfo }) do
      assert(not debug.getupvalue(native, 1) and not debug.setupvalue(native, 1, 0))
    end
    for _, userdata in ipairs({ bag, debug.upvalueid(dofile, 1) }) do
      refused("cannot be changed", pcall(debug.setmetatable, userdata, getmetatable(io.stdout)))
    end

    local reached = false
    debug.sethook(function()
      local frame = debug.getinfo(2, "fS")
      reached = reached or frame.what == "C" and (frame.func or debug.getlocal(2, 1))
    end, "cr")
    load("return"); ("x"):rep(5000):gsub(".", "yy"); bag.Items = { { Id = 1 } }
    debug.sethook()
    assert(not reached))");
}

TEST_F(BindingTest, WhatADebuggerNeedsIsLeft) {
  // Upvalues are numbered by first use: the global table is 1, the function itself 2 and count 3.
  // Setting the third to 2 therefore changes what the function returns.
  RunLua(R"(
    local count = 1
    local function inspected(argument)
      assert(debug.getinfo(1, "f").func == inspected and select(2, debug.getlocal(1, 1)) == argument)
      return count
    end
    assert(debug.setupvalue(inspected, 3, 2) == "count" and inspected("x") == 2)
    assert(load("return bag")() == bag and load("return x", "name", nil, { x = 5 })() == 5))");
}

TEST_F(BindingTest, FunctionsBecomeComparableDelegatesAndErrorsCrossBothWays) {
  // The same function is added through both events, and since they share their listeners, one
  // removal leaves one of the two. Calls with 1 and 2 thus make a total of 3, not 6.
  RunLua(R"(
    total = 0
    function add(n) total = total + n end
    bag.Changed:AddListener(add)
    bag.Watched:AddListener(add)
    bag.Watched:RemoveListener(add)
    bag.Rename = function(name) return name == "bad" and error("no such name") or name .. "!" end)");
  const auto bag = TheBag();
  // The first call may allocate, and only the second is counted.
  bag->changed.Invoke(1);
  const Testing::AllocationCounter allocations;
  bag->changed.Invoke(2);
  EXPECT_EQ(allocations.Count(), 0);
  EXPECT_EQ(RunLua("return total").AsInteger(), 3);
  EXPECT_EQ(bag->rename("a"), "a!");
  EXPECT_THAT([&] { bag->rename("bad"); }, testing::ThrowsMessage<ScriptError>(HasSubstr("test:7: no such name")));

  // Now the other way: a host function throws, and the error must reach the script through a
  // coroutine and keep its type name.
  bag->rename = [](const std::string& name) -> std::string { throw TimeoutError(name); };
  EXPECT_THAT(LuaErrorOf("coroutine.wrap(function() bag.Rename('late') end)()"), HasSubstr("TimeoutError: late"));
}

TEST_F(BindingTest, AWrongResultIsAnErrorThatNamesTheFunction) {
  EXPECT_THAT(LuaErrorOf("bag.Numbers:AddRange({2, 1})\nbag.Numbers:Sort(function() return 'x' end)"),
              HasSubstr("test:2: bad result of this function: expected a number, got a string"));
  // It can be gone by then.
  RunLua("\nbag.Rename = function() bag.Rename = nil collectgarbage() end");
  // The function has cleared the only place that held it and forced a collection, yet the message
  // must still give its line. It is compared in full here.
  EXPECT_THAT([&] { TheBag()->rename("a"); },
              testing::ThrowsMessage<ScriptError>("test:2: bad result of this function: expected a string, got nil"));
}

TEST_F(BindingTest, ACallbackMayDropItselfAndStillAnswerOrFail) {
  // The function removes itself from the bag before it answers, so it must be kept alive by the
  // call in progress. It has to be installed again for each call.
  RunLua(R"(function install()
              bag.Rename = function(name)
                bag.Rename = nil
                collectgarbage()
                return assert(name ~= "bad", "refused") and name .. "!"
              end
            end)");
  const auto bag = TheBag();
  // Twice, since each call must leave the stack fit for the next.
  for (int round = 0; round < 2; ++round) {
    RunLua("install()");
    EXPECT_EQ(bag->rename("a"), "a!");
    RunLua("install()");
    // Asks for the traceback, which can only be gathered while the failed call is still on the
    // script's stack.
    EXPECT_THAT([&] { bag->rename("bad"); }, testing::ThrowsMessage<ScriptError>(HasSubstr("stack traceback")));
    EXPECT_FALSE(bag->rename);
  }
}

TEST_F(BindingTest, DisposalIsRefusedUntilTheCallbacksAreReleased) {
  RunLua("local function f() calls = (calls or 0) + 1 end\nbag.Changed:AddListener(f)\nbag.Rename = f");
  const auto bag = TheBag();
  const auto globals = Lua().Globals();

  const auto alive = Lua().AliveCallbacks();
  ASSERT_EQ(alive.size(), 1u);
  EXPECT_EQ(alive[0].types.size(), 2u);
  EXPECT_EQ(alive[0].created_at, "test:2");
  // The refusal must leave the environment working, so the next call still raises the counter to
  // 1.
  EXPECT_THROW(Lua().Dispose(), CallbacksAliveError);
  bag->changed.Invoke(1);

  EXPECT_EQ(Lua().ReleaseCallbacks(), 1);
  // Released callbacks are gone from the host's side: the delegate reads as nil, the event is
  // empty, and invoking it leaves the counter at 1.
  RunLua("assert(bag.Rename == nil and bag.Changed.Count == 0) bag.Changed:Invoke(1) assert(calls == 1)");
  Lua().Dispose();
  EXPECT_THROW(globals->Get("bag"), InvalidOperationError);
  const ScriptEnvironment next;
  next.Globals()->Set("old", globals);
  // A value whose environment was disposed arrives as nil. One from another environment that is
  // still alive is refused with an error.
  EXPECT_TRUE(next.Globals()->Get("old").IsNil());
  EXPECT_THROW(ScriptEnvironment().Globals()->Set("foreign", next.Globals()), InvalidOperationError);
}

TEST_F(BindingTest, TheLastFinalisersMayUseTheHostAndLeaveNothingBehind) {
  RunLua(
      R"(last = setmetatable({}, { __gc = function() bag.Items = { { Id = 7 } }; item, rename = bag.Items[0], bag.Rename end }))");
  const auto bag = TheBag();
  bag->rename = [](const std::string& name) { return name; };
  // Disposal runs the finaliser, which still sets Items and stores an item and a delegate in
  // script globals.
  Lua().Dispose();
  ASSERT_TRUE(bag->items);
  // The list's own pointer must be the only one left, and likewise for the delegate below.
  EXPECT_EQ(bag->items->at(0).use_count(), 1);
  EXPECT_EQ(bag->rename.GetBody().use_count(), 1);
}

TEST_F(BindingTest, AnObjectThatAFinaliserBroughtBackOutlivesTheCallThatUsesIt) {
  // Finalisers run newest first and a few at a time, so the script goes on while the bag's own is still to come.
  constexpr std::string_view kRevive = R"(
    local doomed = { bag }
    for i = 2, 1000 do doomed[i] = setmetatable({}, { __gc = function() end }) end
    setmetatable(doomed, { __gc = function(self) revived = self[1] end })
    bag, doomed = nil
    repeat local _ = {} until revived
  )";
  // Both uses force a collection in the middle of a host call: the first from the callback, before
  // CountAfter reads the numbers, the second while the list is converted, when the hole at index 2
  // calls __index. The bag must survive until the call is over.
  for (const char* use :
       {"assert(revived:CountAfter(function() collectgarbage() end) == 0)",
        "revived.Numbers = setmetatable({ 1, nil, 3 }, { __index = function() return collectgarbage() end })"}) {
    RunLua("collectgarbage() bag = Shop.Bag()");
    // Weak, so that the test does not itself keep the bag alive and hide a mistake.
    const std::weak_ptr<Bag> watched = TheBag();
    RunLua(std::string(kRevive) + use);
    RunLua("revived = nil collectgarbage()");
    // Being brought back must not make it immortal: once the script lets go, it is freed.
    EXPECT_TRUE(watched.expired()) << use;
  }
}

TEST_F(BindingTest, AChainOfAnyLengthIsFreedWithoutRecursion) {
  const auto first = std::make_shared<Item>();
  Lua().Globals()->Set("last", ToValue(first));
  // Each bag holds the one before it, down to the host's item. Freeing them by nested destructors
  // would go 50000 levels deep.
  RunLua("for _ = 1, 50000 do local next = Shop.Bag(); next.Items = { last }; last = next end collectgarbage()");
  EXPECT_GT(first.use_count(), 1);
  RunLua("last = nil");
  Lua().CollectGarbage();
  // The count falls back to 1 only if the whole chain has gone, as its far end holds the item.
  EXPECT_EQ(first.use_count(), 1);
}

TEST_F(BindingTest, ACollectionFreesHostObjectsAndTheCallbacksThatOnlyTheyHeld) {
  // The ownership runs through both sides: bag, its listener, the script's inner bag, and that
  // one's listener. Script values alone do not show that inner is unreachable once bag is dropped.
  RunLua(
      "local inner = Shop.Bag() inner.Changed:AddListener(print) bag.Changed:AddListener(function() return inner end)");
  const std::weak_ptr<Bag> watched = TheBag();
  RunLua("bag = nil");
  Lua().CollectGarbage();
  EXPECT_TRUE(watched.expired());
  // Disposal throws while a callback is alive, so this shows that the listener of inner went too.
  EXPECT_NO_THROW(Lua().Dispose());
}

TEST_F(BindingTest, ModulesComeFromTheLoaders) {
  // A loader returns nothing for a name it does not know, and require then fails. It may also
  // rewrite the name, which becomes the name of the chunk: "a.b" is reported as "a/b".
  Lua().AddLoader([](std::string& name) -> std::optional<Bytes> {
    if (name != "a.b") return std::nullopt;
    name = "a/b";
    return "print('in', debug.getinfo(1, 'S').short_src) return 5";
  });
  EXPECT_EQ(RunLua("return require 'a.b'").AsInteger(), 5);
  EXPECT_THAT(log.Lines(), ElementsAre("in\ta/b"));
  EXPECT_THAT(LuaErrorOf("require 'c'"), HasSubstr("module 'c' not found"));
}

TEST_F(BindingTest, AScriptCoroutineWaitsOnTheScenesTime) {
  RunLua(R"(Engine.SceneObject().Transform:StartCoroutine(coroutine.wrap(function()
    stage = 1; coroutine.yield(Engine.WaitForSeconds(1)); stage = 2; coroutine.yield(true); stage = 3
  end)))");
  // Two steps of half a second make up the one second of the wait, so stage 2 comes with the
  // second step. The yield of true waits only for the next frame, which brings stage 3.
  for (const int expected : {1, 2, 3}) {
    Step(0.5f);
    EXPECT_EQ(RunLua("return stage").AsInteger(), expected);
  }
}

}  // namespace
}  // namespace Engine
