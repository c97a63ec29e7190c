/*
 * Checks the accessors that read FlatBuffers data in place and the static methods that build it
 * field by field. Buffers made by flatc are read through the accessors, and buffers built here are
 * turned back into JSON by flatc, so neither side is checked against itself alone. The later tests
 * also compare building by hand with packing an object, and nest one finished buffer inside
 * another.
 */
#include <gmock/gmock.h>

#include "formats/level/level_accessors.h"
#include "formats/level/server_accessors.h"
#include "formats/messages/request_accessors.h"
#include "formats/messages/team_accessors.h"
#include "formats/save/user_data_accessors.h"
#include "platform/base/errors.h"
#include "tests/formats/flatc.h"

namespace gen::fbs {
namespace {

namespace Flatc = Testing::Flatc;
using testing::ElementsAre;
using testing::Optional;

// An absent string or vector reads as nullopt, while one that is stored empty reads as an empty
// value. Absent scalars give their schema default, such as 1 for StageIndex and -1 for Mmr.
TEST(Accessor, ReadsInPlaceAndTellsAbsentFromEmpty) {
  const std::string bytes = Flatc::ToBinary("UserData", R"({
    "uid": "u1", "region": "", "zoneSec": -5, "areaTaskDone": [], "pubgMultiRound": {"records": [{"erg": 2.5}]},
    "bakeRoom": {"pay_item_expired_time": [1, 18446744073709551615]}, "weeklyContest": {"tp": "Weekly"}})"_json);
  const auto save = UserData::GetRootAsUserData(bytes);

  EXPECT_EQ(save.Uid(), "u1");
  // The returned bytes point into the source buffer, so they are a view and not a copy; `bytes`
  // has to outlive them.
  EXPECT_EQ(save.GetUidBytes()->data(), bytes.data() + bytes.find("u1"));
  EXPECT_EQ(save.Region(), "");
  EXPECT_EQ(save.OpenId(), std::nullopt);
  EXPECT_EQ(save.ZoneSec(), -5);
  EXPECT_EQ(save.WeeklyContest()->Tp(), WeeklyContestType::Weekly);
  EXPECT_FALSE(save.Album());
  EXPECT_THAT(save.GetAreaTaskDoneArray(), Optional(testing::IsEmpty()));
  EXPECT_EQ(save.GetDialogueRecordArray(), std::nullopt);
  EXPECT_EQ(save.BakeRoom()->PayItemExpiredTime(1), UINT64_MAX);
  EXPECT_THAT(save.BakeRoom()->GetPayItemExpiredTimeArray(), Optional(ElementsAre(1, UINT64_MAX)));
  EXPECT_EQ(save.PubgMultiRound()->StageIndex(), 1);
  EXPECT_EQ(save.PubgMultiRound()->Records(0)->Erg(), 2.5f);
  EXPECT_EQ(save.PubgMultiRound()->Records(0)->UnPack()->Mmr, -1.0f);
}

// An index outside a stored vector throws, even when that vector is empty as "teams" is. For the
// absent "helps", the length is 0 and an element reads as nothing, without an exception.
TEST(Accessor, ChecksIndicesAndBytes) {
  const std::string bytes = Flatc::ToBinary("TeamResp", R"({"joins": ["a", "b"], "teams": []})"_json);
  const auto reply = TeamResp::GetRootAsTeamResp(bytes);
  EXPECT_EQ(reply.JoinsLength(), 2);
  EXPECT_EQ(reply.Joins(1), "b");
  EXPECT_THROW(reply.Joins(2), Engine::OutOfRangeError);
  EXPECT_THROW(reply.Joins(-1), Engine::OutOfRangeError);
  EXPECT_THROW(reply.Teams(0), Engine::OutOfRangeError);
  EXPECT_EQ(reply.HelpsLength(), 0);
  EXPECT_FALSE(reply.Helps(0));
  // Cut to 20 bytes, the buffer is refused when its root is opened, before a field is read.
  EXPECT_THROW(TeamResp::GetRootAsTeamResp(std::string_view(bytes).substr(0, 20)), Engine::FormatError);
}

TEST(Accessor, ARequestBuiltByHandEqualsThePackedOne) {
  Formats::Builder builder;
  // Strings and vectors must be complete before the table is started, since FlatBuffers does not
  // allow building one object inside another.
  const auto action = builder.CreateString("/rtm/token");
  const auto data = Request::CreateDataVector(builder, std::vector<uint8_t>{1, 200});
  Request::FinishRequestBuffer(builder, Request::CreateRequest(builder, {}, {}, action, 2, data, true));
  const std::string bytes = Formats::FinishedBytes(builder);
  EXPECT_EQ(Flatc::ToJson("Request", bytes),
            R"({"action": "/rtm/token", "api_version": 2, "data": [1, 200], "force": true})"_json);

  RequestT request;
  request.Action = "/rtm/token";
  request.ApiVersion = 2;
  request.Data = Formats::ToByteList("\x01\xC8");
  request.Force = true;
  // Equality of the bytes, not just of the content, requires both ways to write their parts in the
  // same order.
  EXPECT_EQ(request.SerializeToBinary(), bytes);

  // Clearing lets the same builder start a new buffer. The version 0 equals its default and is
  // left out, so the JSON below holds the data alone.
  builder.Clear();
  const auto block = Request::CreateDataVectorBlock(builder, std::vector<uint8_t>{7});
  Request::FinishSizePrefixedRequestBuffer(builder, Request::CreateRequest(builder, {}, {}, {}, 0, block));
  const std::string prefixed = Formats::FinishedBytes(builder);
  // The prefix gives the size of what follows it, so it is 4 less than the whole.
  EXPECT_EQ(Formats::Load<uint32_t>(prefixed.data()), prefixed.size() - 4);
  EXPECT_EQ(Flatc::ToJson("Request", prefixed.substr(4)), R"({"data": [7]})"_json);
}

TEST(Accessor, ALevelTravelsNestedInAServerReply) {
  Formats::Builder builder;
  const ConfigT rules;
  const auto config = Config::Pack(builder, &rules);
  // Packing null gives an empty offset, and the field added with it below is not stored.
  const auto no_layers = layerData::Pack(builder, nullptr);
  const auto start = LevelMetaStructure::StartLevelMetaStructure(builder);
  LevelMetaStructure::AddLevel(builder, 12);
  LevelMetaStructure::AddConfig(builder, config);
  LevelMetaStructure::AddLayerData(builder, no_layers);
  builder.Finish(LevelMetaStructure::EndLevelMetaStructure(builder, start));

  LevelDataT record;
  // A value of 2^40 does not fit in 32 bits, so a narrowed time would show.
  record.SaveTime = uint64_t{1} << 40;
  record.Data = Formats::ToByteList(Formats::FinishedBytes(builder));
  LevelDataRespT reply;
  reply.Data = Formats::ToByteList(Formats::Serialize(record));
  const std::string body = reply.SerializeToBinary();

  // The inner record is read straight from the reply's bytes, without unpacking the reply.
  const auto received = LevelData::GetRootAsLevelData(*LevelDataResp::GetRootAsLevelDataResp(body).GetDataBytes());
  EXPECT_EQ(received.SaveTime(), record.SaveTime);
  EXPECT_EQ(received.GetDataArray(), Formats::ViewOf(record.Data));
  EXPECT_EQ(Flatc::ToJson("LevelMetaStructure", *received.GetDataArray()), R"({"level": 12, "config": {}})"_json);
}

}  // namespace
}  // namespace gen::fbs
