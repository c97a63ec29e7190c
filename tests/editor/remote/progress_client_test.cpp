/*
 * Tests the client that pushes level progress, against servers that run inside the test. The
 * constructor starts the progress server and puts data for levels 1 and 40 into the shared store.
 * The tests push from that store through LvCfgNetWork and check the replies, the files in object
 * storage and the merged status.
 */
#include "editor/remote/progress/lv_cfg_list_data.h"
#include "editor/remote/progress/lv_cfg_net_work.h"
#include "tests/editor/remote/remote_fixture.h"
#include "tools/servers/object_store.h"
#include "tools/servers/progress_server.h"

namespace Match3Editor {
namespace {

using namespace Engine;
using namespace testing;

class ProgressClient : public RemoteTest {
 protected:
  ProgressClient() {
    servers.Start<Servers::ProgressServer>();
    for (const char* level : {"1", "40"}) store.UpdateData(level, std::make_shared<StepProgressData>(), false);
  }

  LvCfgListData& store = LvCfgListData::Instance();
};

TEST_F(ProgressClient, APushWithoutObjectStorageFails) {
  const ServerReply reply = Await(LvCfgNetWork::PushLevel("1", true));
  EXPECT_THAT(std::pair(reply.code, reply.payload), Pair(-1, "OSS service is not available."));
  EXPECT_THAT(TakeErrors(), SizeIs(1));
}

TEST_F(ProgressClient, EachOfManyPushesHasItsOwnOutcome) {
  const auto& storage = servers.Start<Servers::ObjectStore>();
  // Object storage starts after the fixture took its settings, so they are laid over again here.
  const Deployment::Override with_storage(servers.Settings());
  std::vector<int32_t> versions;
  // Level 7 was not put into the store: its push gives version 0 and one error, and the pushes
  // around it still succeed.
  for (const auto& push : LvCfgNetWork::PushAllLevel({"1", "7", "40"})) versions.push_back(Await(push).version);
  EXPECT_THAT(versions, ElementsAre(2, 0, 1));
  EXPECT_THAT(Files::List(storage.PathOf("m3/level_config")), ElementsAre("1_v2", "40_v1"));
  EXPECT_THAT(TakeErrors(), ElementsAre("GetLevelDataBytes: level 7 not found"));
}

TEST_F(ProgressClient, ANewerVersionOnTheServerOutweighsALocalChange) {
  store.UpdateLocalVersion("1", {.version = 3, .author = "ann", .localEditAt = 5});
  store.UpdateRemoteVersion("1", {.version = 4, .author = "bob"});
  EXPECT_EQ(store.GetItemStatus("1").status, LevelItemStatus::REMOTE_NEWWER);
  EXPECT_EQ(store.GetItemStatus("1").shown.author, "bob");
}

}  // namespace
}  // namespace Match3Editor
