/*
 * Checks how named events reach their handlers when handlers come and go, throw or are awaited,
 * and how scripts see the arguments; object pools and interned texts follow. The fixture brackets
 * each notification with "<" and ">" in a shared trace, so nesting is visible and a missing ">"
 * means that the notification was cut short.
 */
#include "core/kit/events/event_dispatcher.h"
#include "core/kit/events/m3_events.h"
#include "core/kit/kit_types.h"
#include "core/kit/sdk_values/errors.h"
#include "core/kit/utilities/optimize_lua_gc.h"
#include "core/kit/utilities/pools.h"
#include "tests/support/scene/scene_test.h"

namespace Match3::Core {
namespace {

using namespace Engine;
using namespace Supports;
using namespace testing;

class Events : public Testing::SceneTest {
 protected:
  Events() : SceneTest({LumoKit::RegisterKitTypes}) {
    EventDispatcher::BeforeNotify().Add(Note("<"));
    EventDispatcher::AfterNotify().Add(Note(">"));
  }
  // The text is recorded before the follow-up runs, so a handler that throws still leaves its
  // mark.
  EventHandler Note(std::string text, Engine::Action<> then = [] {}) {
    return [=, this](const std::string&, const auto&) {
      trace += text;
      then();
    };
  }

  std::string trace;
};

TEST_F(Events, HandlersMayComeAndGoDuringANotification) {
  const EventHandler doomed = Note("d");
  // Declared before it is assigned, because its follow-up refers to it in order to unregister
  // itself.
  EventHandler first;
  first = Note("a", [&] {
    EventDispatcher::Unregister("X", first);
    EventDispatcher::Unregister("X", doomed);
    NotifyEvent("X");
    EventDispatcher::Register("X", Note("n"));
  });
  for (const auto& handler : {first, doomed, Note("b"), first, doomed}) EventDispatcher::Register("X", handler);
  // The nested notification finds just "b", though both removed handlers were registered twice.
  // The outer one then skips the removed handlers and does not call "n", which was added while it
  // ran. The next notification gives "<bn>".
  NotifyEvent("X");
  NotifyEvent("X");
  EXPECT_EQ(trace, "<a<b>b><bn>");
}

TEST_F(Events, AHandlersErrorEndsTheNotification) {
  EventDispatcher::Register("X", Note("a", [] { throw FormatError("bad"); }));
  EventDispatcher::Register("X", Note("b"));
  EXPECT_THROW(NotifyEvent("X"), FormatError);
  EXPECT_EQ(trace, "<a");
}

TEST_F(Events, HostCodeThatWaitsHearsOfTheEventDespiteErrors) {
  const auto fail = [] { throw FormatError("bad"); };
  EventDispatcher::Register("X", Note("a", fail));
  EventDispatcher::Await("X", Note("b", fail));
  EventDispatcher::Register("X", Note("c"));
  EventDispatcher::Await("X", Note("d"));
  // After "a" throws, the plain handler "c" is skipped, but the awaited "b" and "d" still run. The
  // sender gets the error of "a"; that of "b" is logged.
  EXPECT_THROW(NotifyEvent("X"), FormatError);
  // Now the error comes before any handler. "a" is not reached, while "b" and "d" are.
  EventDispatcher::BeforeNotify().Add(Note("!", fail));
  EXPECT_THROW(NotifyEvent("X"), FormatError);
  EXPECT_EQ(trace, "<abd<!bd");
  EXPECT_THAT(TakeErrors(), SizeIs(2)) << "those of the second handler, since only one error can reach the sender";
}

TEST_F(Events, TheShortFormNeedsANameThatWasOnceRegistered) {
  const EventHandler handler = Note("a");
  EventDispatcher::Register("X", handler);
  EventDispatcher::Unregister("X", handler);
  EventDispatcher::Register(" ", handler);
  // "Y" was never registered and the blank name is ignored despite its handler. "X" has lost its
  // handler but still counts as known, which gives the single "<>".
  for (const char* name : {"Y", " ", "X"}) EventDispatcher::Notify(name, 1, "info", nullptr);
  EXPECT_EQ(trace, "<>");
}

TEST_F(Events, OnlyALeadingSdkErrorFillsCodeAndInfo) {
  // Without arguments args is nil and the name is recorded. The last field would read "false" if
  // Arg1 and args[1] differed; "nil" shows that they agree and that an index past the end yields
  // nil.
  RunLua(R"(
    seen = {}
    Match3.Core.EventDispatcher.Register(Supports.M3Events.M3_GameLoginErr, function(name, args)
      last = args
      seen[#seen + 1] = args and ("%d %s %s"):format(args.Code, args.Info, args.Arg1 == args[1] and args:Get(5)) or name
    end))");
  NotifyEvent(M3Events::M3_GameLoginErr);
  NotifyEvent(M3Events::M3_GameLoginErr, Errors::Get().Ok);
  NotifyEvent(M3Events::M3_GameLoginErr, "text", Errors::Get().Ok);
  EXPECT_EQ(RunLua("return table.concat(seen, '|')").AsString(),
            R"(M3_GameLoginErr|-100 {"errorCode":-100,"extra":"ok","uniCode":0} nil|0 nil nil)");
  // A negative index is an error, unlike one past the end.
  EXPECT_NE(LuaErrorOf("return last[-1]"), "");
}

TEST_F(Events, APoolNeverHandsOneItemOutTwice) {
  const auto first = ListPool<int>::Get(), second = ListPool<int>::Get();
  first->push_back(1);
  // The third item repeats the first and is refused. The pool then holds two items and hands out
  // the last one freed first; the third request has to make a new list.
  for (const auto& list : {first, second, first}) ListPool<int>::Free(list);
  EXPECT_THAT(TakeErrors(), ElementsAre("ovk/core/> ObjectPool: element freed twice."));
  EXPECT_EQ(ListPool<int>::Get(), second);
  EXPECT_EQ(ListPool<int>::Get(), first);
  EXPECT_NE(ListPool<int>::Get(), first);
  EXPECT_TRUE(first->empty());
}

TEST_F(Events, InternedTextsKeepTheirIndices) {
  // The 1025 calls use two texts in turn, yet each call gets a new index, from 0 to 1024. Even
  // indices hold "t0" and odd ones "t1"; the last call outgrows the table and doubles it to 2048.
  EXPECT_EQ(
      RunLua("for i = 0, 1024 do last = Match3.OptimizeLuaGC.CacheString('t' .. i % 2) end return last").AsInteger(),
      1024);
  EXPECT_EQ(OptimizeLuaGC::GetString(3), "t1");
  EXPECT_FALSE(OptimizeLuaGC::GetString(-1));
  EXPECT_FALSE(OptimizeLuaGC::GetString(1025));
  EXPECT_THAT(log.Lines(), ElementsAre(EndsWith("resized: 2048"), EndsWith("index: -1"), EndsWith("index: 1025")));
}

}  // namespace
}  // namespace Match3::Core
