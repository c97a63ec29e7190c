/*
 * Checks the object form of the tables: plain objects that are serialized to FlatBuffers bytes and
 * read back. JSON goes through flatc into bytes, our reader fills an object from them, our writer
 * serializes it, and flatc turns the result into JSON again for comparison. One test does this for
 * the whole schema; the others pin down single rules, such as what is left out, how null differs
 * from empty and which bits survive. Stored and FromFlatc are the two halves of that trip.
 */
#include <cmath>
#include <map>

#include <gmock/gmock.h>

#include "formats/level/catalog.h"
#include "formats/level/level.h"
#include "formats/level/progress.h"
#include "formats/messages/catalog.h"
#include "formats/messages/fishing_tourney.h"
#include "formats/messages/team.h"
#include "formats/runtime/pack.h"
#include "formats/save/catalog.h"
#include "formats/save/user_data.h"
#include "platform/base/errors.h"
#include "tests/formats/flatc.h"

namespace gen::fbs {
namespace {

namespace Flatc = Testing::Flatc;
using Engine::MakeList;
using Formats::Deserialize;
using Formats::Serialize;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::Pointee;

// The fields that flatc finds in what we write.
template <class T>
Flatc::Json Stored(const T& object) {
  return Flatc::ToJson(T::kLayout.name, Serialize(object));
}

template <class T>
std::shared_ptr<T> FromFlatc(const char* json) {
  return Deserialize<T>(Flatc::ToBinary(T::kLayout.name, Flatc::Json::parse(json)));
}

// Each table is tried twice with the same object: fresh, it must store nothing, and filled from a
// sample, it must give back what was read.
TEST(ObjectForm, EveryFieldOfEveryTableGoesFromFlatcThroughUsAndBack) {
  std::map<std::string_view, const Formats::TableLayout*> layouts;
  for (const auto& tables : {Formats::Messages::kTables, Formats::Level::kTables, Formats::Save::kTables}) {
    for (const auto* layout : tables) layouts[layout->name] = layout;
  }
  // Equal counts, together with the lookup by name below, which throws for a missing one, show
  // that our layouts and the schemas cover the same tables.
  ASSERT_EQ(layouts.size(), Flatc::TableNames().size());
  for (const std::string& name : Flatc::TableNames()) {
    const Formats::TableLayout& layout = *layouts.at(name);
    const auto object = layout.create();
    EXPECT_EQ(Flatc::ToJson(name, Serialize(layout, object.get())), "{}"_json) << name;

    const Flatc::Json sample = Flatc::FullSample(name, 2);
    DeserializeInto(layout, Flatc::ToBinary(name, sample), object.get());
    // An empty diff means equality, and on failure the output names just the differing fields.
    EXPECT_EQ(Flatc::Json::diff(sample, Flatc::ToJson(name, Serialize(layout, object.get()))), "[]"_json) << name;
  }
}

// The values sit at the limits of their types or below zero, so a wrong width, a wrong sign or
// swapped fields would show.
TEST(ObjectForm, PropertiesHoldTheFieldsOfTheirNames) {
  const auto save = FromFlatc<UserDataT>(R"({
    "playerName": "Zoë", "live": 255, "settingBgmVolume": -1, "modified_": true, "zoneSec": -28800,
    "timestamp": 18446744073709551615, "paidAmount": 4.99, "weeklyContest": {"tp": "Champion"},
    "dogHouse": {"book_states_1": [3, -1], "pay_item_expired_time": [18446744073709551615, 1],
                 "layers3": [{"rows": [{"item_ids": [5, 6]}, {}]}]}})");
  EXPECT_EQ(save->PlayerName, "Zoë");
  EXPECT_EQ(save->Live, 255);
  EXPECT_EQ(save->SettingBgmVolume, -1);
  EXPECT_TRUE(save->Modified_);
  EXPECT_EQ(save->ZoneSec, -28800);
  EXPECT_EQ(save->Timestamp, UINT64_MAX);
  EXPECT_EQ(save->PaidAmount, 4.99f);
  EXPECT_EQ(save->WeeklyContest->Tp, WeeklyContestType::Champion);
  EXPECT_THAT(*save->DogHouse->BookStates1, ElementsAre(3, -1));
  EXPECT_THAT(*save->DogHouse->PayItemExpiredTime, ElementsAre(UINT64_MAX, 1));
  const auto& rows = *save->DogHouse->Layers3->at(0)->Rows;
  EXPECT_THAT(*rows.at(0)->ItemIds, ElementsAre(5, 6));
  // The second row stores no list, and reading gives it an empty one instead of null.
  EXPECT_THAT(rows.at(1)->ItemIds, Pointee(IsEmpty()));
}

TEST(ObjectForm, AFreshSaveRecordIsTwelveBytesAndComesBackWithEmptyLists) {
  const std::string bytes = UserDataT().SerializeToBinary();
  // The first 4 bytes are the offset 8 of the table. At 4 lies its vtable, with its own size 4 and
  // the table size 4, so it has no field entries. The table itself is the final 4, its distance
  // back to the vtable. The length is passed explicitly because the text contains zero bytes.
  EXPECT_EQ(bytes, std::string("\x08\0\0\0\x04\0\x04\0\x04\0\0\0", 12));

  const auto save = UserDataT::DeserializeFromBinary(bytes);
  EXPECT_EQ(save->Uid, std::nullopt);
  EXPECT_EQ(save->Album, nullptr);
  const Flatc::Json rewritten = Stored(*save);
  // Reading turns 19 absent lists into empty ones, and empty lists are stored, so the record grows
  // when written again. Absent strings and tables stay null.
  EXPECT_EQ(rewritten.size(), 19);
  for (const auto& [name, value] : rewritten.items()) EXPECT_EQ(value, "[]"_json) << name;
}

// Null fields are left out, while empty strings and lists are stored, and so is an empty string
// inside a list. A zero byte within a string has to survive, which is why its length is given.
TEST(ObjectForm, NullIsAbsentAndEmptyIsPresent) {
  TeamRespT reply;
  reply.Joins = MakeList<std::string>({"", std::string("a\0b", 3)});
  reply.Helps = MakeList<std::shared_ptr<HelpDataT>>();
  reply.Team = std::make_shared<TeamDataT>();
  reply.Team->Name = "";
  EXPECT_EQ(Stored(reply), R"({"joins": ["", "a\u0000b"], "helps": [], "team": {"name": ""}})"_json);

  const auto read = Deserialize<TeamRespT>(Serialize(reply));
  EXPECT_EQ(*read->Joins, *reply.Joins);
  EXPECT_EQ(read->Team->Name, "");
  EXPECT_EQ(read->Team->Id, std::nullopt);
}

// A field is left out when it equals its own default, not when it is zero. A Move of 0 must be
// stored, or it would be read back as 20.
TEST(ObjectForm, DefaultsOtherThanZeroAreLeftOutAndZeroIsStored) {
  EXPECT_EQ(FromFlatc<ConfigT>("{}")->Move, 20);
  EXPECT_EQ(FromFlatc<PubgmrT>("{}")->StageIndex, 1);
  EXPECT_EQ(FromFlatc<PubgmrRecordT>("{}")->Mmr, -1.0f);

  ConfigT config;
  config.Move = 0;
  EXPECT_EQ(Stored(config), R"({"move": 0})"_json);
  PubgmrRecordT record;
  record.Erg = 0;
  EXPECT_EQ(Stored(record), R"({"erg": 0.0})"_json);
}

TEST(ObjectForm, FloatsAreComparedWithTheirDefaultByValueAndStoredBitForBit) {
  GoldenTicketT ticket;
  ticket.Buy = -0.0f;
  // Negative zero equals the default 0 by value, so it is left out and its sign is lost.
  EXPECT_EQ(Stored(ticket), "{}"_json);
  // NaN is equal to nothing, not even itself, so it always differs from the default and is stored.
  ticket.Buy = NAN;
  EXPECT_TRUE(std::isnan(Deserialize<GoldenTicketT>(Serialize(ticket))->Buy));

  StepProgressT curve;
  // List elements have no default to be compared with, so the sign of zero and the payload bits of
  // a NaN are kept.
  curve.Detail = MakeList<float>({-0.0f, std::bit_cast<float>(0x7FC01234)});
  const auto read = Deserialize<StepProgressT>(Serialize(curve));
  EXPECT_EQ(std::bit_cast<uint32_t>(read->Detail->at(0)), 0x80000000);
  EXPECT_EQ(std::bit_cast<uint32_t>(read->Detail->at(1)), 0x7FC01234);
}

// Neither conversion may clamp or reject such values; they go through as plain numbers.
TEST(ObjectForm, AnEnumKeepsBytesThatAreNoMember) {
  const auto player = FromFlatc<FishingTourneyPlayerT>(R"({"state": -1, "mate_type": 7})");
  EXPECT_EQ(Stored(*player), R"({"state": -1, "mate_type": 7})"_json);
}

TEST(ObjectForm, DeprecatedAndUnknownIdsAreDroppedAndAnyNonZeroByteIsTrue) {
  Formats::Builder builder;
  const auto start = builder.StartTable();
  // Each field holds its own id as its value, so a value that ends up in the wrong property can be
  // recognized. Of these ids, 85 alone is expected to survive, as AbLevel.
  for (uint16_t id : {84, 85, 163, 167, 188, 300}) Formats::AddField(builder, id, int32_t{id}, 0);
  // The byte 200 must read as true, and the comparison below shows that it is written back like an
  // ordinary true.
  Formats::AddField(builder, 27, uint8_t{200}, 0);
  builder.Finish(Formats::Offset<void>(builder.EndTable(start)));

  // Starting from a record that was read, not from a fresh one, gives `expected` the same empty
  // lists as the result.
  UserDataT expected = *FromFlatc<UserDataT>("{}");
  expected.AbLevel = 85;
  expected.BattlePass = true;
  EXPECT_EQ(Serialize(*Deserialize<UserDataT>(Formats::FinishedBytes(builder))), Serialize(expected));
}

TEST(ObjectForm, ReadingIntoADerivedObjectReplacesAllOldContentAndLeavesSharedListsAlone) {
  struct Tagged {
    virtual ~Tagged() = default;
    std::string tag = "mine";
  };
  // With Tagged as the first base, the TeamRespT part does not begin at the address of the whole
  // object, so the reader has to convert the pointer properly or it would write over `tag`.
  struct Wrap : Tagged, TeamRespT {
  } wrap;
  Formats::DeserializeInto(Flatc::ToBinary("TeamResp", Flatc::FullSample("TeamResp", 2)), wrap);
  // This second owner shows whether reading replaces the list or empties it in place: it must
  // still hold 2 elements afterwards.
  const auto old_joins = wrap.Joins;

  const std::string bytes = Flatc::ToBinary("TeamResp", R"({"card_request_cd": 3})"_json);
  Formats::DeserializeInto(bytes, wrap);
  // Equality with a newly read object means that no field of the full sample is left behind.
  EXPECT_EQ(Serialize(wrap), Serialize(*Deserialize<TeamRespT>(bytes)));
  EXPECT_EQ(old_joins->size(), 2);
  EXPECT_EQ(wrap.tag, "mine");

  // A string that the new bytes do not contain is reset to nullopt and does not keep "old".
  TeamShareT share{.ShareId = "old"};
  Formats::DeserializeInto(Serialize(TeamShareT()), share);
  EXPECT_EQ(share.ShareId, std::nullopt);
}

// The valid first element makes the reported index 1, so the message has to name the exact place:
// type, property and position.
TEST(ObjectForm, ANullElementIsRefusedByName) {
  LevelMetaStructureT level;
  level.Items = MakeList<std::shared_ptr<fbbItemT>>({std::make_shared<fbbItemT>(), nullptr});
  EXPECT_THAT([&] { level.SerializeToBinary(); },
              testing::ThrowsMessage<Engine::NullReferenceError>(HasSubstr("LevelMetaStructureT.Items[1]")));
}

}  // namespace
}  // namespace gen::fbs
