// The object forms that parse and pack themselves, and the cache of an activity's ranking.
#pragma once

#include "formats/messages/activity.h"
#include "formats/messages/team.h"
#include "platform/base/errors.h"
#include "script_api/agents/wrap_creator.h"

namespace Lua::FbsAgents {

template <class Form>
bool TryUnpack(OptionalBytes data, Form& object) {
  try {
    if (data) Formats::DeserializeInto(*data, object);
    return data.has_value();
  } catch (const Engine::FormatError&) {
    return false;
  }
}

template <class Form>
void PackAsRoot(Formats::Builder& builder, const Form& object) {
  builder.Clear();
  builder.Finish(Formats::PackTable(builder, Form::kLayout, &object));
}

// It is empty, and declines to be packed, unless its last parse succeeded.
template <class Form>
class RecordWrap : public Form, public IDataWrap {
 public:
  RecordWrap() = default;
  explicit RecordWrap(OptionalBytes data) { RecordWrap::Parse(data); }

  bool IsEmpty() const { return !parsed_; }
  bool Parse(OptionalBytes data) override { return parsed_ = TryUnpack<Form>(data, *this); }
  bool Pack(Formats::Builder& builder) override {
    if (parsed_) PackAsRoot<Form>(builder, *this);
    return parsed_;
  }

 protected:
  bool parsed_ = false;
};

using BattleRespWrap = RecordWrap<gen::fbs::BattleRespT>;
using TeamRespWrap = RecordWrap<gen::fbs::TeamRespT>;

class TeamDataWrap final : public RecordWrap<gen::fbs::TeamDataT> {
 public:
  TeamDataWrap() = default;
  // Logs how long the parse took.
  explicit TeamDataWrap(OptionalBytes data);
};

class ActivityPoWrap final : public RecordWrap<gen::fbs::ActivityPOT> {
 public:
  ActivityPoWrap() = default;
  ActivityPoWrap(OptionalBytes data, bool is_battle_rank) { is_battle_rank ? ParseBattleRank(data) : Parse(data); }
  // It counts as empty all the same.
  explicit ActivityPoWrap(std::shared_ptr<gen::fbs::BattleRespT> ranking) { Data = std::move(ranking); }

  // From the bytes of a BattleResp, as the record of no player.
  bool ParseBattleRank(OptionalBytes data);
};

// Unlike the wraps, it can always be packed.
class ActivityCache final : public IDataWrap {
 public:
  bool Parse(OptionalBytes data) override { return TryUnpack(data, *Obj); }
  bool Pack(Formats::Builder& builder) override;
  // Raises IoError.
  void LoadFromFile(std::string_view path);
  void SaveToFile(std::string_view path) { WrapCreator::Save(this, path); }

  bool IsPlayerEmpty() const { return !Obj->Data || !Obj->Data->Players || Obj->Data->Players->empty(); }
  bool IsTeamEmpty() const { return !Obj->Data || !Obj->Data->Teams || Obj->Data->Teams->empty(); }
  bool IsEmpty() const { return IsPlayerEmpty() && IsTeamEmpty(); }

  void ResetRank() { Obj->Data = std::make_shared<gen::fbs::BattleRespT>(); }
  // Bad bytes leave an empty ranking.
  bool SetBattleRespBytes(OptionalBytes data);
  void SetBattleRespWrap(std::shared_ptr<BattleRespWrap> wrap) { Obj->Data = std::move(wrap); }

  // False when no player has that id. It does not sort.
  bool SetPlayerScore(const std::optional<std::string>& qvid, uint64_t score);
  // By score, highest first, then by former rank; the ranks are then numbered from 1. False when there are no players.
  // An entry without a player is a NullReferenceError, and changes nothing.
  bool ResortPlayerList();

  const std::shared_ptr<gen::fbs::ActivityPOT> Obj = std::make_shared<gen::fbs::ActivityPOT>();
};

}  // namespace Lua::FbsAgents
