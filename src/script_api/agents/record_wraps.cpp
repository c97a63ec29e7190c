/*
 * Parses rankings into an activity record and edits them in place: one call sets a score by player
 * id, another sorts and renumbers. ActivityCache works on the single record in Obj, whose ranking
 * may be absent, so both edits test IsPlayerEmpty first.
 */
#include "script_api/agents/record_wraps.h"

#include <algorithm>

#include "core/kit/logging/lumo_log.h"
#include "platform/base/checked.h"
#include "platform/base/clock.h"
#include "platform/base/files.h"

using namespace Engine;
using namespace gen::fbs;

namespace Lua::FbsAgents {

TeamDataWrap::TeamDataWrap(OptionalBytes data) {
  const int64_t start = Clock::RealMilliseconds();
  Parse(data);
  LumoKit::LumoLog::DebugFormat("team_info_test/> parse time: {0}ms", Clock::RealMilliseconds() - start);
}

bool ActivityPoWrap::ParseBattleRank(OptionalBytes data) {
  if (!data) return false;
  const auto ranking = std::make_shared<BattleRespT>();
  // Parsing into a new object leaves Data as it was when the bytes are damaged.
  parsed_ = TryUnpack(data, *ranking);
  if (!parsed_) return false;
  Data = ranking;
  Qvid = "";
  Stat = 0;
  return true;
}

// An Error ends here as false, so WrapCreator::Pack has none to log; the wraps let theirs through.
bool ActivityCache::Pack(Formats::Builder& builder) {
  try {
    PackAsRoot(builder, *Obj);
    return true;
  } catch (const Error&) {
    return false;
  }
}

void ActivityCache::LoadFromFile(std::string_view path) { Parse(Files::Read(path)); }

bool ActivityCache::SetBattleRespBytes(OptionalBytes data) {
  // Replacing the object also spares a wrap that was handed to SetBattleRespWrap, which the cache
  // would otherwise overwrite.
  ResetRank();
  return TryUnpack(data, *Obj->Data);
}

bool ActivityCache::SetPlayerScore(const std::optional<std::string>& qvid, uint64_t score) {
  if (IsPlayerEmpty()) return false;
  for (const auto& entry : *Obj->Data->Players) {
    if (!entry || !entry->Player || entry->Player->Id != qvid) continue;
    entry->BattleScore = score;
    return true;
  }
  return false;
}

bool ActivityCache::ResortPlayerList() {
  if (IsPlayerEmpty()) return false;
  auto& entries = *Obj->Data->Players;
  for (const auto& entry : entries) Deref(Deref(entry, "an entry of the ranking").Player, "the player of an entry");
  // Scores 50, 80, 80 with ranks 1, 3, 2 come out as 80 (rank 2), 80 (rank 3), 50 (rank 1), and
  // are then numbered 1, 2, 3.
  std::ranges::stable_sort(entries, [](const auto& a, const auto& b) {
    return a->BattleScore != b->BattleScore ? a->BattleScore > b->BattleScore : a->Player->Rank < b->Player->Rank;
  });
  uint32_t rank = 0;
  for (const auto& entry : entries) entry->Player->Rank = ++rank;
  return true;
}

}  // namespace Lua::FbsAgents
