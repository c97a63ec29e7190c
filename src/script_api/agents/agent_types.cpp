/*
 * Describes the agent record types to the reflection registry under their script names.
 * RegisterAgentTypes takes in the message types, describes the base interface and WrapCreator, and
 * then passes each wrap through DescribeWrap for the members they share. What belongs to a single
 * wrap is chained onto the builder that DescribeWrap returns.
 */
#include "formats/messages/types.h"
#include "platform/reflect/describe.h"
#include "script_api/agents/record_wraps.h"
#include "script_api/script_api_types.h"

using namespace Engine;
using namespace Lua::FbsAgents;
using namespace gen::fbs;

namespace ScriptApi {
namespace {

// Form is the record type that the wrap derives from; ActivityCache gives none, as it holds its
// record instead. IDataWrap must be among the bases and the default constructor must be described,
// because WrapCreator::FromData checks for both and otherwise gives null.
template <class Wrap, class... Form>
ClassBuilder<Wrap> DescribeWrap(TypeRegistry& types, const std::string& name) {
  using Text = std::optional<std::string_view>;
  auto type = types.Class<Wrap, Form..., IDataWrap>("Lua.FbsAgents." + name);
  type.template Constructor<>();
  type.template Property<&Wrap::IsEmpty>("IsEmpty");
  type.template Static<[](Text data) { return WrapCreator::FromData(&ClassType<Wrap>(), data); }>("FromData");
  type.template Static<[](Text path) { return WrapCreator::FromFile(&ClassType<Wrap>(), path); }>("FromFile");
  return type;
}

}  // namespace

void RegisterAgentTypes(TypeRegistry& types) {
  types.Include(Formats::Messages::RegisterTypes);
  types.Class<IDataWrap>("Lua.FbsAgents.IDataWrap").Method<&IDataWrap::Parse>("Parse");
  types.Class<WrapCreator>("Lua.FbsAgents.WrapCreator")
      .Constructor<>()
      .Static<&WrapCreator::FromData>("FromData")
      .Static<&WrapCreator::FromFile>("FromFile")
      .Static<&WrapCreator::Pack>("Pack")
      .Static<&WrapCreator::Save>("Save");

  DescribeWrap<BattleRespWrap, BattleRespT>(types, "BattleRespWrap").Constructor<OptionalBytes>();
  DescribeWrap<TeamDataWrap, TeamDataT>(types, "TeamDataWrap").Constructor<OptionalBytes>();
  DescribeWrap<TeamRespWrap, TeamRespT>(types, "TeamRespWrap").Constructor<OptionalBytes>();
  // The flag of the first constructor picks between a whole record and a bare ranking. A wrap made
  // from a ranking object declines to be packed until a later parse succeeds.
  DescribeWrap<ActivityPoWrap, ActivityPOT>(types, "ActivityPoWrap")
      .Constructor<OptionalBytes, bool>()
      .Constructor<std::shared_ptr<BattleRespT>>()
      .Method<&ActivityPoWrap::ParseBattleRank>("ParseBattleRank");

  using Cache = ActivityCache;
  // Qvid and Stat forward to the record in Obj, so a change made either way is seen through both.
  DescribeWrap<Cache>(types, "ActivityCache")
      .Field<&Cache::Obj>("Obj")
      .Property<[](Cache& cache) { return cache.Obj->Qvid; },
                [](Cache& cache, std::optional<std::string> id) { cache.Obj->Qvid = std::move(id); }>("Qvid")
      .Property<[](Cache& cache) { return cache.Obj->Stat; },
                [](Cache& cache, int32_t stat) { cache.Obj->Stat = stat; }>("Stat")
      .Property<&Cache::IsPlayerEmpty>("IsPlayerEmpty")
      .Property<&Cache::IsTeamEmpty>("IsTeamEmpty")
      .Method<&Cache::ResetRank>("ResetRank")
      .Method<&Cache::SetBattleRespBytes>("SetBattleRespBytes")
      .Method<&Cache::SetBattleRespWrap>("SetBattleRespWrap")
      .Method<&Cache::SetPlayerScore>("SetPlayerScore")
      .Method<&Cache::ResortPlayerList>("ResortPlayerList")
      .Method<&Cache::LoadFromFile>("LoadFromFile")
      .Method<&Cache::SaveToFile>("SaveToFile");
}

}  // namespace ScriptApi
