/*
 * Drives the gen.fbs records from Lua and compares what comes out with JSON from the Flatc
 * helpers, so that the reader and the writer do not vouch for each other. The fixture registers
 * the level and save types and one derived record made for these tests. Several scripts carry
 * their own asserts, and a failed one surfaces through RunLua; where bytes pass between Lua and
 * C++, they travel as a string value. The tests also cover shared records, lists handled by script
 * functions, and the wording of errors.
 */
#include "formats/level/types.h"
#include "formats/messages/activity.h"
#include "formats/save/types.h"
#include "platform/reflect/describe.h"
#include "tests/formats/flatc.h"
#include "tests/support/scene/scene_test.h"

namespace gen::fbs {
namespace {

namespace Flatc = Testing::Flatc;
using testing::HasSubstr;

// Adds a field to BattleRespT, so that a test can tell whether a record kept in another record's
// field was cut down to its base: Extra would then be gone.
struct RankingWrap : BattleRespT {
  int32_t Extra = 5;
};

void RegisterWrap(Engine::TypeRegistry& types) {
  types.Class<RankingWrap, BattleRespT>("FormatTests.RankingWrap").Constructor<>().Field<&RankingWrap::Extra>("Extra");
}

class ScriptFormats : public Testing::SceneTest {
 protected:
  ScriptFormats() : SceneTest({Formats::Level::RegisterTypes, Formats::Save::RegisterTypes, RegisterWrap}) {}

  // Runs the chunk with the bytes in the local `bytes`.
  Engine::Value RunOn(const std::string& bytes, const std::string& chunk) {
    // The bytes go in as an argument and not as part of the source, because a buffer may hold
    // zeros, quotes and line breaks that would spoil the chunk.
    return Engine::CallFunction<Engine::Value>(*RunLua("return function(bytes) " + chunk + " end").AsFunction(), bytes);
  }
};

TEST_F(ScriptFormats, ATeamIsBuiltEditedInPlaceWrittenAndReadBack) {
  // The figure list is edited through a second path to the same player: {1, 2, 3} loses index 0
  // and becomes {2, 3}, then takes 9 at index 1 and becomes {2, 9, 3}. Indexes count from 0 here,
  // unlike in Lua's own tables. Helps is never set, yet reads back as an empty list, while the
  // unset Region stays nil.
  const std::string bytes(RunLua(R"(
    local fbs = gen.fbs
    local team, player, sticker, position = fbs.TeamDataT(), fbs.PlayerT(), fbs.StickerT(), fbs.Vec3T()
    assert(team.Name == nil and team.Members == nil and team.Score == 0)
    team.Name, team.Desc, team.Score, team.Members = "Farmers", "", 0xFFFFFFFFFFFFFFFF, {}
    team.Members:Add(player)
    player.Bcard = fbs.BCardT()
    player.Bcard.Stickers = { sticker }
    sticker.Position = position
    position.Y = -3 -- After it was handed over: the records are shared, however small.
    assert(rawequal(team.Members[0].Bcard.Stickers[0].Position, position))
    player.ProfileFigure = { 1, 2, 3 }
    local figure = team.Members[0].ProfileFigure
    figure:RemoveAt(0)
    figure:Insert(1, 9)

    local bytes = team:SerializeToBinary()
    local read = fbs.TeamDataT.DeserializeFromBinary(bytes)
    assert(read.Score == 0xFFFFFFFFFFFFFFFF and read.Desc == "" and read.Region == nil and read.Helps.Count == 0)
    assert(read.Members[0].Bcard.Stickers[0].Position.Y == -3 and read.Members[0].Bcard.Stickers[0].Scale == nil)
    return bytes)")
                              .AsString());
  // The score is the largest unsigned 64-bit number, so a detour through a double or a signed type
  // would show here.
  EXPECT_EQ(Flatc::ToJson("TeamData", bytes), R"({
    "name": "Farmers", "desc": "", "score": 18446744073709551615,
    "members": [{"bcard": {"stickers": [{"position": {"y": -3}}]}, "profile_figure": [2, 9, 3]}]})"_json);
}

TEST_F(ScriptFormats, EveryFieldOfTheRootsCanBeCopiedByAScript) {
  for (const std::string table : {"UserData", "LevelMetaStructure", "LevelProgressConfig", "TeamData"}) {
    const Flatc::Json sample = Flatc::FullSample(table, 2);
    std::string names;
    for (const auto& [field, value] : sample.items()) names += "'" + field + "', ";
    // The sample's names become the Lua names in two steps: "profile_figure" turns into
    // "Profile_figure" and then into "ProfileFigure". In the second step string.upper receives
    // just the captured letter, and its result replaces the underscore as well.
    const std::string chunk = "local T, names = gen.fbs." + table + "T, {" + names + "}" + R"lua(
      local from, to = T.DeserializeFromBinary(bytes), T()
      for _, field in ipairs(names) do
        local property = field:gsub("^.", string.upper):gsub("_(.)", string.upper)
        to[property] = from[property]
      end
      return to:SerializeToBinary())lua";
    const Engine::Value copy = RunOn(Flatc::ToBinary(table, sample), chunk);
    // An empty patch means equal documents; on a mismatch it prints the differing paths instead of
    // two whole samples.
    EXPECT_EQ(Flatc::Json::diff(sample, Flatc::ToJson(table, std::string(copy.AsString()))), "[]"_json) << table;
  }
}

TEST_F(ScriptFormats, WhatAnOpenTableHoldsIsOpenAndTheEnvelopesAreNot) {
  for (const Engine::Type* type : Engine::Types().All()) {
    if (type->Namespace() != "gen.fbs") continue;
    for (const Engine::Field* field : type->Fields()) {
      // For a list the element type is what a script gets to hold, so that is the type looked up.
      const Engine::Type& held = field->GetType().list ? field->GetType().list->ElementType() : field->GetType();
      if (held.Kind() == Engine::TypeKind::Class)
        EXPECT_EQ(Engine::Types().Find(held.Name()), &held) << field->FullName();
    }
  }
  RunLua(R"(
    assert(gen.fbs.RequestT == nil and gen.fbs.ResponseT == nil and gen.fbs.RtmChatType.cup_contest_1st == 10)
    local reply = gen.fbs.BattleRespT()
    reply.Tp = gen.fbs.WeeklyContestType.Champion
    assert(reply.Tp == 2))");
}

TEST_F(ScriptFormats, ADerivedRecordStaysItselfInsideAnother) {
  // Rank is set after the handover, so reading 4 through the activity shows that it holds the wrap
  // itself and no copy.
  RunLua(R"(
    local activity, wrap = gen.fbs.ActivityPOT(), FormatTests.RankingWrap()
    activity.Data = wrap
    wrap.Rank = 4
    assert(rawequal(activity.Data, wrap) and activity.Data.Extra == 5 and activity.Data.Rank == 4))");
}

TEST_F(ScriptFormats, ListsAreSearchedAndSortedWithAScriptsFunctions) {
  // Level is i % 3, so p2, p5 and so on up to p38 have level 2 and come first in descending order.
  // Equal levels must keep their order of insertion, which puts p5 second and p39 last. A
  // comparison that raises leaves p2 in front, one that contradicts itself loses no member, and
  // one that clears the list is an error.
  RunLua(R"(
    local team = gen.fbs.TeamDataT()
    team.Members = {}
    local members = team.Members
    for i = 1, 40 do members:Add({ Id = "p" .. i, Level = i % 3 }) end
    members:Sort(function(a, b) return b.Level - a.Level end)
    assert(members[0].Id == "p2" and members[1].Id == "p5" and members[39].Id == "p39")
    assert(members:Find(function(player) return player.Level == 1 end).Id == "p1")
    assert(members:Find(function() end) == nil)
    local curve = gen.fbs.StepProgressT()
    curve.Detail = { 0.5, 0.1 }
    assert(curve.Detail:IndexOf(0.1) == 1 and not curve.Detail:Contains(0.2))

    assert(not pcall(members.Sort, members, function() error("no") end))
    assert(members[0].Id == "p2")
    members:Sort(function() return -1 end)
    assert(members.Count == 40)
    assert(not pcall(members.Sort, members, function() members:Clear() return 0 end)))");
}

TEST_F(ScriptFormats, MistakesAreErrorsThatNameTheirPlace) {
  // Each pair holds a chunk and a part of the message it must raise. The number 256 is one more
  // than an unsigned byte can hold.
  const std::pair<const char*, const char*> kCases[] = {
      {"gen.fbs.UserDataT.DeserializeFromBinary('')", "Not a valid gen.fbs.UserData buffer"},
      {"gen.fbs.UserDataT.DeserializeFromBinary(nil)", "DeserializeFromBinary"},
      {"gen.fbs.UserDataT().Live = 256", "Live"},
      {"gen.fbs.UserDataT().Album = gen.fbs.DanceT()", "Album"},
      {"gen.fbs.TeamRespT():SerializeToBinary()", "SerializeToBinary"},
      {"local t = gen.fbs.TeamDataT(); t.Helps = {}; t.Helps:Add(nil); t:SerializeToBinary()", "Helps[0] is null"}};
  for (const auto& [chunk, message] : kCases) EXPECT_THAT(LuaErrorOf(chunk), HasSubstr(message)) << chunk;
}

}  // namespace
}  // namespace gen::fbs
