/*
 * Checks the text of the analytics events that Lua sends through Match3.DataCounter. Scripts build
 * an event by chained calls or from a table, and what is sent lands in traced in order, with the
 * prefix user for updates of the user. Tables can take two routes, as a tree or streamed, and
 * these differ for some shapes. What cannot be sent shows up as an error line instead.
 */
#include "tests/script_api/script_api_fixture.h"

namespace {

using namespace Engine;
using namespace Testing;
using testing::ElementsAre;
using testing::HasSubstr;

struct Analytics : ScriptApiTest {
  Analytics() {
    StartServices();
    // intern gives the number that the index calls take in place of a string; 999 stands for none
    // here, and as a key it comes out empty.
    Run("Counter, intern = Match3.DataCounter, Match3.OptimizeLuaGC.CacheString");
  }
};

TEST_F(Analytics, ChainSendsExactlyItsText) {
  Run(R"(
    Counter.NewEvent("level_end"):AddInteger("level", 12):AddFloat("time", 3.14159):AddBoolean("win", true)
      :AddString("mode", "hard"):AddCustom("extra", "[1,2]"):FinishAndEmit()
    Counter.NewEvent(intern("e")):AddDouble(intern("d"), 7.0):AddStringIndex(999, intern("v")):AddParameter("p", -3)
      :AddParameter("q", false):AddParameter("r", "3"):Emit()
    Counter.NewEvent('a"b'):AddString("k\\", '","admin":true\n\1'):FinishAndUpdateUser())");
  // AddFloat keeps two decimals, so 3.14159 becomes 3.14, and AddCustom puts its text in as it is.
  // Emit sends what has been built so far, while the Finish calls add the closing brace first.
  // Quotes inside a string are escaped, so a value cannot add members of its own.
  EXPECT_THAT(traced,
              ElementsAre(R"({"eventName":"level_end","level":12,"time":3.14,"win":true,"mode":"hard","extra":[1,2]})",
                          R"({"eventName":"e","d":7,"":"v","p":-3,"q":false,"r":"3")",
                          R"(user {"eventName":"a\"b","k\\":"\",\"admin\":true\n\u0001"})"));
}

TEST_F(Analytics, SnapshotIsSentOnce) {
  Run(R"(note(Counter.NewEvent("a"):FinishAndGetResultId(), Counter.NewEvent("b"):FinishAndGetResultId())
         Counter.EmitSnapshot(0) Counter.EmitSnapshot(0) Counter.EmitSnapshot(5))");
  // The ids count from 0. Sending snapshot 0 uses it up, the second call and the unknown 5 send
  // nothing, and b is never sent.
  EXPECT_EQ(Notes(), "0:1");
  EXPECT_THAT(traced, ElementsAre(R"({"eventName":"a"})"));
}

TEST_F(Analytics, TablesConvertByTreeAndStreamed) {
  // ring and list contain themselves; shared and pair are there to be used twice in one table, one
  // with a named key and one as a list.
  Run(R"(
    ring, list, shared, pair = {}, {}, { k = 1 }, { 1, 2 }
    ring.next, list[1] = ring, list)");
  // Where the routes differ, the tree fills the gap in a list with null and keeps named keys by
  // turning the list into an object; the stream writes a list with a gap as an object and drops
  // names that follow a list. A keyed table met again is null in the tree, yet a list is repeated.
  // The large key shows that an index does not set the length of an array.
  const struct {
    std::string lua, tree, streamed;
  } cases[] = {
      {"{1, 2.0, 0.1, true, 'é'}", R"([1,2.0,0.1,true,"é"])", R"([1,2.0,0.1,true,"é"])"},
      {"{}", "{}", "{}"},
      {"{[1] = 'a', [3] = 'c'}", R"(["a",null,"c"])", R"({"1":"a","3":"c"})"},
      {"{1, 2, n = 2}", R"({"1":1,"2":2,"n":2})", "[1,2]"},
      {"{1, 2, foo = 'x'}", R"({"1":1,"2":2,"foo":"x"})", "[1,2]"},
      {"{1, [' +2'] = 2}", "[1,2]", "[1,2]"},
      {"{[2.5] = 1}", R"({"2.5":1})", R"({"2.5":1})"},
      {"{[1700000000] = 1}", R"({"1700000000":1})", R"({"1700000000":1})"},
      {"ring", R"({"next":null})", R"({"next":null})"},
      {"list", "[null]", "[null]"},
      {"{shared, shared}", R"([{"k":1},null])", R"([{"k":1},{"k":1}])"},
      {"{pair, pair}", "[[1,2],[1,2]]", "[[1,2],[1,2]]"},
  };
  for (const auto& [lua, tree, streamed] : cases) {
    Run("local v = " + lua + " Counter.SendEvent('e', {v = v}) Counter.SendEventStreamed(intern('e'), {v = v})");
    ASSERT_EQ(traced.size(), 2) << lua;
    // Lua's order of the keys outside a table's array part is its own affair.
    const auto parsed = [](const std::string& text) { return nlohmann::json::parse(text).dump(); };
    // Parsing and dumping sorts the keys of both sides alike. The order in arrays still counts, as
    // does 2.0 against 2.
    EXPECT_EQ(parsed(traced[0]), parsed(R"({"eventName":"e","v":)" + tree + "}")) << lua;
    EXPECT_EQ(parsed(traced[1]), parsed(R"({"eventName":"e","v":)" + streamed + "}")) << lua;
    traced.clear();
  }
}

TEST_F(Analytics, ParametersAreAlwaysMembers) {
  Run(R"(
    Counter.SendEvent("e", {10, 20}) Counter.SendEvent("e")
    Counter.SendEvent("e", {eventName = "f"}) Counter.SendEventStreamed("e", {eventName = "f"})
    local own = {} own.own = own Counter.SendEvent("e", own)
    local list = {1} list[2] = list Counter.SendEvent("e", list))");
  // At the top even a list becomes members, its indexes serving as names. An eventName among the
  // parameters replaces the first one in the tree, but the stream writes both.
  EXPECT_THAT(traced, ElementsAre(R"({"eventName":"e","1":10,"2":20})", R"({"eventName":"e"})", R"({"eventName":"f"})",
                                  R"({"eventName":"e","eventName":"f"})", R"({"eventName":"e","own":null})",
                                  R"({"eventName":"e","1":1,"2":null})"));
}

TEST_F(Analytics, WhatCannotBeSentIsAnErrorLine) {
  // Each of the 40 rounds doubles the content while adding one small table, so written out it
  // would hold 2^40 copies of a string of 65,536 characters. The stream has to give up on the way.
  Run(R"(
    local deep, wide = {}, { ("x"):rep(1 << 16) }
    for i = 1, 10000 do deep = { deep } end
    for i = 1, 40 do wide = { wide, wide } end
    Counter.SendEvent(nil, {}) Counter.SendEventStreamed(999, {})
    Counter.SendEvent("e", deep) Counter.SendEventStreamed("e", { wide }))");
  EXPECT_THAT(traced, testing::IsEmpty());
  EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("DataCounter.SendEvent: eventName is null or empty."),
                                        HasSubstr("DataCounter.SendEventStreamed: eventName is null or empty."),
                                        HasSubstr("DataCounter.SendEvent failed: the tables are nested too deeply"),
                                        HasSubstr("DataCounter.SendEventStreamed failed: the event is too large")));
}

}  // namespace
