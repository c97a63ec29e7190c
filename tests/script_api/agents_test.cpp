/*
 * Tests the Lua agents that wrap serialized battle results: parsing, changing scores, sorting,
 * saving and reading back. The constructor serializes a ranking of four players and hands it to
 * Lua, where each test's script works on it and notes or asserts what it sees. Files go to the
 * home folder, so the C++ side can compare them or look for ones that should not exist.
 */
#include "formats/messages/battle.h"
#include "platform/base/files.h"
#include "tests/script_api/script_api_fixture.h"

namespace {

using namespace Engine;
using namespace Testing;
using namespace gen::fbs;
using testing::HasSubstr;

struct Agents : ScriptApiTest {
  Agents() {
    BattleRespT ranking;
    ranking.Players = MakeList<std::shared_ptr<BattleRankingPlayerT>>();
    for (const auto& [id, score, rank] : {std::tuple("ann", 5, 1), {"bo", 9, 3}, {"cy", 9, 2}, {"di", 1, 4}}) {
      const auto entry = ranking.Players->emplace_back(std::make_shared<BattleRankingPlayerT>());
      entry->BattleScore = score;
      entry->Player = std::make_shared<PlayerT>();
      entry->Player->Id = id;
      entry->Player->Rank = rank;
    }
    // The function assigns globals, which is how the later scripts come to see Agents, bytes and
    // home.
    Call("function(...) Agents, bytes, home = Lua.FbsAgents, ... end", Formats::Serialize(ranking), home.Path());
  }
};

TEST_F(Agents, RankingIsSortedSavedAndReadBack) {
  Run(R"(
    local cache = Agents.ActivityCache()
    note(cache.IsEmpty, cache:ResortPlayerList(), cache:SetBattleRespBytes(bytes))
    cache.Qvid = "me"
    note(cache:SetPlayerScore("nobody", 99), cache:SetPlayerScore("di", -1), cache:ResortPlayerList())
    cache:SaveToFile(home .. "/new/folder/rank")
    local read = Agents.ActivityPoWrap.FromFile(home .. "/new/folder/rank")
    for _, entry in pairs(read.Data.Players) do note(entry.Player.Rank, entry.Player.Id) end
    note(read.Qvid, read.IsEmpty, Agents.WrapCreator.Save(read, home .. "/again")))");
  // An empty cache cannot be sorted, and an unknown player gets no score. After sorting, di leads
  // with the score set to -1, bo and cy tie at 9 and keep their old order, rank 2 before rank 3,
  // and ann follows with 5.
  EXPECT_EQ(Notes(), "true:false:true false:true:true 1:di 2:cy 3:bo 4:ann me:false:true");
  EXPECT_EQ(home.Read("again"), home.Read("new/folder/rank"));
}

TEST_F(Agents, GarbageGivesNilAndEmptyWrapsAreNotSaved) {
  // Unusable bytes, missing files and a folder in place of a file give nil, not an error. Parsing
  // half of the bytes fails and also empties a wrap that was filled before, so no old players stay
  // behind.
  Run(R"(
    local Creator = Agents.WrapCreator
    for _, type in ipairs({ Agents.BattleRespWrap, Agents.TeamDataWrap, Agents.TeamRespWrap, Agents.ActivityPoWrap }) do
      assert(type.FromData("garbage!") == nil and type.FromData("") == nil and type.FromData(nil) == nil)
      assert(type.FromFile(home .. "/missing") == nil and type.FromFile("") == nil and type.FromFile(home) == nil)
      assert(type().IsEmpty and Creator.Pack(type()) == nil and not Creator.Save(type(), home .. "/empty"))
    end
    assert(Creator.FromData(Engine.Vector3, bytes) == nil)
    local wrap = Agents.BattleRespWrap(bytes)
    assert(not wrap.IsEmpty and not wrap:Parse(bytes:sub(1, #bytes // 2)) and wrap.IsEmpty)
    assert(Agents.ActivityPoWrap(wrap).IsEmpty and Agents.ActivityPoWrap(bytes, true).Data.Players.Count == 4))");
  // Save turns an empty wrap down without leaving a file.
  EXPECT_FALSE(Files::Exists(home.Path("empty")));
}

TEST_F(Agents, WrapIsSharedWithTheCacheAndAbsentPlayersAreErrors) {
  // cache and wrap are globals because the checks below go on using them. Setting a score passes
  // over the entry without a player, while sorting needs every player and raises an error.
  Run(R"(
    cache, wrap = Agents.ActivityCache(), Agents.BattleRespWrap.FromData(bytes)
    cache:SetBattleRespWrap(wrap)
    assert(cache.Obj.Data == wrap)
    wrap.Players[0].Player = nil
    assert(cache:SetPlayerScore("bo", 1) and wrap.Players[1].BattleScore == 1))");
  EXPECT_THAT(Run("return errorOf(cache.ResortPlayerList, cache)").ToString(), HasSubstr("NullReference"));
  EXPECT_THAT(Run("return errorOf(cache.LoadFromFile, cache, home .. '/missing')").ToString(), HasSubstr("missing"));

  // A failed write makes Save return false and log one line; the script sees no error.
  const Files::FailureHook full_disk(1);
  EXPECT_FALSE(Run("return Agents.WrapCreator.Save(wrap, home .. '/rank')").AsBool());
  EXPECT_THAT(TakeErrors(), testing::ElementsAre(HasSubstr("fbs/agent/> wrap save error: BattleRespWrap ")));
}

}  // namespace
