/*
 * Tests the calls to the level server, and the commands built on them, with requests to servers
 * that run inside the test. Many tests script the next replies with Answer, Fail or Tamper, run a
 * call or a command through Await or Run, and compare the toasts, notes, files and logged errors
 * that it leaves. A fault given with a count is used up by that many requests, after which the
 * server answers by itself again, so the counts must match the requests made, retries included.
 * FileDownload does the same for downloads in ranges.
 */
#include <sys/stat.h>

#include "editor/remote/levels/level_sync.h"
#include "formats/level/server.h"
#include "platform/base/browser.h"
#include "platform/base/json.h"
#include "platform/base/random.h"
#include "tests/editor/remote/remote_fixture.h"
#include "tools/servers/identity_provider.h"
#include "tools/servers/progress_server.h"

namespace Match3Editor {
namespace {

using namespace Engine;
using namespace gen::fbs;
using namespace testing;

const std::string kApi = "/api/m3/level/data/";

// Sets nothing but the data, so the client takes the reply as a success and goes on to read the
// payload, however damaged that is.
Servers::Reply Envelope(std::string_view data) {
  return {.body = Formats::Serialize(LevelDataRespT{.Data = Formats::ToByteList(data)})};
}

using ServerClient = RemoteTest;

TEST_F(ServerClient, EachKindOfFailureHasItsCodeAndText) {
  const auto get = [&](int32_t id) {
    const ServerReply reply = Await(ETServer::GetLevel(id));
    return Format("{0} {1}", reply.code, reply.payload);
  };
  EXPECT_EQ(get(77), "2 no such level or version");
  // A failure at the HTTP level keeps its status as the code and its body as the text; the 2 above
  // came from inside an answered envelope.
  tool.Answer("*", {500, "out of order"}, 1);
  EXPECT_EQ(get(1), "500 out of order");
  // A 200 whose body is no envelope gets the client's own code, -1.
  tool.Answer("*", {200, "no envelope at all"}, 1);
  EXPECT_THAT(get(1), StartsWith("-1 "));
  AuthProxy::Get()->Erase();
  EXPECT_EQ(get(1), "401 Authentication failed.");
  // Shows that the request did go out, without a token. Had the client refused by itself, the last
  // request on record would be the earlier one, sent while signed in.
  EXPECT_FALSE(tool.Requests().back().headers.Get("X-Token"));
  tool.SetDown(true);
  // The same code as for a missing level, so the code alone does not tell the two apart; the cause
  // is in the log.
  EXPECT_EQ(get(1), "2 unknown error");
  EXPECT_TRUE(log.Contains("The server did not answer: "));
  EXPECT_FALSE(Await(ETServer::GetLevelSync(1, 1)));
  // An override without settings hides the fixture's, so the server's address is missing and the
  // error names the setting.
  const Deployment::Override none;
  EXPECT_THAT(get(1), AllOf(StartsWith("-1 "), HasSubstr("hosts.tool")));
  EXPECT_THAT(TakeErrors(), Contains("logical fail: action=get_fb?id=77&, code=2, text=no such level or version"));
}

TEST_F(ServerClient, ListsAndSetsAreAskedForAsTheServerExpects) {
  // The space in the name shows that keys are escaped: it is asked for as a%20b.
  Files::Write(servers.DataPath("tool/sets/a b"), R"({"ids":[4,2]})");
  EXPECT_THAT(ETServer::GetLevelSetNameListSync(), ElementsAre("a b"));
  LevelDataListT set;
  ASSERT_TRUE(ETServer::GetLevelSetSync("a b", set));
  EXPECT_EQ(set.List->at(0)->Id, 4u);
  // Without data the levels are still listed, but their Data is empty.
  EXPECT_TRUE(ETServer::GetLevelListSync(false)->List->at(0)->Data->empty());
  EXPECT_TRUE(Await(ETServer::GetList(false)).Ok());
  EXPECT_TRUE(Await(ETServer::GetSelectedLevels("3,5")).Ok());
  std::vector<std::string> asked;
  // Cuts off the common path and appends the body, so that the set chosen by numbers shows up as
  // the JSON it was posted as.
  for (const auto& request : tool.Requests()) asked.push_back(request.target.substr(kApi.size()) + request.body);
  EXPECT_THAT(asked, ElementsAre("getLevelSetNameList", "getLevelSet_fb?key=a%20b&", "getList_fb?noData=1&",
                                 "getList_fb?noData=1", R"(getLevelSet_fb{"ids":[3,5]})"));
}

TEST_F(ServerClient, TheConfigurationsSetsAreReadFromTheirOwnEnvelope) {
  // Answers on the same host as the level server, which is why its requests turn up in
  // tool.Requests().
  servers.Start<Servers::ProgressServer>();
  Files::Write(servers.DataPath("tool/sets/a"), R"({"ids":[3,9]})");
  const auto set = ETServer::GetLevelConfigSetSync("a");
  ASSERT_EQ(set->List->size(), 1u) << "level 9 has no curves";
  EXPECT_EQ(set->List->at(0)->Id, 3u);
  EXPECT_EQ(ETServer::GetLevelConfigSetSync("b"), nullptr);
  EXPECT_THAT(TakeErrors(), ElementsAre("logical: getLevelSet_fb?key=b&, fail, code=2"));
  EXPECT_THAT(ETServer::GetLevelConfigSetNameListSync(), ElementsAre("a"));
  EXPECT_EQ(tool.Requests().back().target, "/api/m3/config/data/getLevelSetNameList");
}

TEST_F(ServerClient, AGamePictureIsTakenOnceAndUploadedByItself) {
  int32_t taken = 0;
  const auto capture = [&](int32_t) { return ++taken, std::make_shared<Texture2D>(8, 8); };
  ETServer::LevelUploadObject upload(2, "", {.game_view_at_once = capture});
  upload.LoadGamePreview({});
  // Now a file is named: the picture kept from the first call is written there, and its bytes are
  // compared with the server's below.
  upload.LoadGamePreview("copy.jpg");
  EXPECT_EQ(taken, 1);
  std::vector<int32_t> codes;
  Await(ETServer::SetGamePic(2, upload.GamePreviewB64(), [&](int32_t code, const Bytes&) { codes.push_back(code); }));
  EXPECT_THAT(codes, ElementsAre(0));
  EXPECT_EQ(level_server.Find(2)->GamePic, Text::ToBase64(Files::Read("copy.jpg")));
}

TEST_F(ServerClient, APullThatBringsNoLevelChangesNothing) {
  AddLevel(1, 2);
  // Marks the level as changed, so a failed pull that wrongly counted as done would show by
  // clearing the mark.
  proxy->SetLocalSaveTime(1);
  const auto record = [](std::string_view file) {
    return Formats::Serialize(LevelDataT{.Id = 1, .Version = 9, .Data = Formats::ToByteList(file)});
  };
  const Bytes another = Formats::Serialize(*level_server.Find(2));
  // In turn: no record at all, a record with an empty file, one whose file is cut after 99 bytes,
  // and a sound record of the wrong level.
  for (const Bytes& payload :
       {Bytes("damaged record"), record(""), record(Testing::SampleLevel(1).substr(0, 99)), another}) {
    // Two replies, one for the command and one for the direct call that follows it.
    tool.Answer("*", Envelope(payload), 2);
    Run<PullLevelCommand>(1);
    EXPECT_THAT(TakeErrors(), ElementsAre(StartsWith("PullLevelCommand Fail. -1 ")));
    EXPECT_FALSE(Await(ETServer::GetLevelSync(1, 9)));
    EXPECT_THAT(TakeErrors(), SizeIs(1));
  }
  EXPECT_EQ(FileOf(1), Testing::SampleLevel(2));
  EXPECT_TRUE(proxy->CheckLocalChanged(1));
  EXPECT_THAT(screen->notes, IsEmpty());
  EXPECT_THAT(screen->toasts, AllOf(SizeIs(4), Each(StartsWith("Pull of level 1 failed. ")),
                                    Contains(EndsWith("the server sent level 2 in place of 1"))));
  EXPECT_FALSE(LEPathUtility::IsBinaryLevelFileExist(2));

  // Nothing is scripted any more, so the server sends its own level 1, which replaces sample 2 and
  // clears the mark.
  Run<PullLevelCommand>(1);
  EXPECT_EQ(FileOf(1), Testing::SampleLevel(1));
  EXPECT_FALSE(proxy->CheckLocalChanged(1));
}

TEST_F(ServerClient, ADamagedLevelOfASetCostsNoOther) {
  // Replaces the server's level 2 by one that cannot be read; 3 and 1 must still arrive, in the
  // order asked.
  level_server.Add({.Id = 2, .Data = Formats::ToByteList("damaged")});
  Run<PullSelectedLevelsCommand>(std::string("3,2,1"));
  EXPECT_THAT(screen->notes.at(0).Body<std::vector<FetchedLevel>>(),
              ElementsAre(testing::Field(&RemoteLevelInfo::id, 3), testing::Field(&RemoteLevelInfo::id, 1)));
  EXPECT_THAT(screen->toasts, ElementsAre(EndsWith("not fetched: 2")));
}

TEST_F(ServerClient, OfASetOnlyTheLevelsThatWereAskedForAreTaken) {
  // The answer for levels 2 and 3 is fetched first and then given to a request for 3 and 1. Level
  // 2 is dropped as not asked for, 1 is absent, and 3 remains.
  tool.Answer("*", Envelope(Await(ETServer::GetSelectedLevels("2,3")).payload), 1);
  Run<PullSelectedLevelsCommand>(std::string("3,1"));
  EXPECT_THAT(screen->notes.at(0).Body<std::vector<FetchedLevel>>(),
              ElementsAre(testing::Field(&RemoteLevelInfo::id, 3)));
}

TEST_F(ServerClient, ARefusedCommentIsToldAndNotStored) {
  // Level 77 exists here but not on the server, which therefore refuses the comment.
  AddLevel(77, 1);
  Run<PushCommentLevelCommand>(LevelComment(77, "new"));
  EXPECT_THAT(screen->toasts, ElementsAre("Push of the comment failed. no such level"));
  EXPECT_FALSE(proxy->GetLevelLocalVersion(77).comment);
  EXPECT_THAT(TakeErrors(), Contains("PushCommentLevelCommand fail, no such level."));
}

TEST_F(ServerClient, APushIsDoneWithoutObjectStorageButNotWithoutTheServer) {
  AddLevel(1, 1);
  proxy->SetLocalSaveTime(1);
  tool.Fail("*", 500, 1);
  // The first push meets the single 500, and the second is for a level that has no file here. Both
  // end in LevelPushFailed and leave level 1 marked as changed.
  for (const int32_t id : {1, 99}) Run<PushLevelCommand>(UploadOf(id));
  EXPECT_TRUE(proxy->CheckLocalChanged(1));
  Run<PushLevelCommand>(UploadOf(1));
  EXPECT_THAT(screen->notes, ElementsAre(Property(&Notification::Name, "LevelPushFailed"),
                                         Property(&Notification::Name, "LevelPushFailed"),
                                         Property(&Notification::Name, "LevelSyncDone")));
  // No object storage is running, so that upload is told as False, yet the push counts as done
  // because the level server took it.
  EXPECT_THAT(screen->toasts, ElementsAre("OSS-Upload  m3/level_repo/1_v2.bytes False"));
  EXPECT_FALSE(proxy->CheckLocalChanged(1));
  EXPECT_EQ(proxy->GetLevelLocalVersion(1).version, 2);
  const auto stored = level_server.Find(1);
  EXPECT_THAT(*stored->LevelElementIds, ElementsAre(9, 1, 2, 3, 4, 15, 15));
  EXPECT_THAT(*stored->LevelBornPoints, IsEmpty());
  EXPECT_EQ(stored->LevelSteps, 20);
  EXPECT_THAT(TakeErrors(), Contains("PushLevelCommand Fail"));
}

TEST_F(ServerClient, SigningInStoresAWholeAccountAndLogsNoSecret) {
  // An account file has a name and a token; a third line makes it damaged.
  Files::Write(AuthProxy::AuthFilepath(), "one\ntwo\nthree");
  // The proxy is registered anew so that it reads the file again, and it moves the damaged one
  // aside.
  EditorBus::RemoveProxy("AuthProxy");
  EditorBus::RegisterProxy(std::make_shared<AuthProxy>());
  EXPECT_EQ(Files::Read(AuthProxy::AuthFilepath() + ".damaged-1"), "one\ntwo\nthree");
  const std::string code = Servers::IdentityProvider::CodeFor(servers, "bob");
  // A reply without a token, one whose name is a number, and a refusal that repeats the code in
  // its body, which must not reach the log.
  for (const Servers::Reply& reply :
       {Servers::Reply{200, R"({"name":"bob"})"}, {200, R"({"name":5,"token":"t"})"}, {400, "bad code " + code}}) {
    tool.Answer("*", reply, 1);
    AuthProxy::Get()->OnAuthSuccess(code);
    EXPECT_TRUE(StepUntil([&] { return !screen->toasts.empty(); }));
    EXPECT_FALSE(AuthProxy::Get()->IsAuthenticated());
    // Emptying the list makes the next round wait for a toast of its own.
    EXPECT_EQ(std::exchange(screen->toasts, {}).at(0), "The level server did not sign you in.");
  }
  EXPECT_THAT(screen->notes, IsEmpty());

  AuthProxy::Get()->OnAuthSuccess(code);
  ASSERT_TRUE(StepUntil([&] { return AuthProxy::Get()->IsAuthenticated(); }));
  EXPECT_THAT(screen->notes, ElementsAre(Property(&Notification::Name, "Authenticated")));
  const std::string token = Servers::LevelServer::TokenFor(servers, "bob");
  EXPECT_EQ(Files::Read(AuthProxy::AuthFilepath()), "bob\n\r" + token);
  struct stat status{};
  stat(AuthProxy::AuthFilepath().c_str(), &status);
  // The mask drops the bits for the file's type; 0600 lets the owner alone read and write the
  // token.
  EXPECT_EQ(status.st_mode & 0777, 0600u);
  EXPECT_FALSE(log.Contains(code) || log.Contains(token));
  EXPECT_THAT(TakeErrors(), SizeIs(3));
}

TEST_F(ServerClient, ARefusedSignInIsToldAndFreesItsPort) {
  // Port 0 has the system choose a free port. The listener is gone at the end of this line, which
  // leaves the number free for the sign-in.
  const uint16_t port = LoopbackListener(0, {}).Port();
  servers.Start<Servers::IdentityProvider>();
  servers.SetSetting("signIn.port", port);
  servers.SetSetting("signIn.clientId", "a stranger");
  const Deployment::Override stranger(servers.Settings());
  // In place of a browser, the address is simply fetched.
  const Browser::Override browser([](const std::string& url) { Fetch({.url = url}); });
  EditorBus::Notify<StartAuthCommand>();
  Step();
  EXPECT_THAT(screen->toasts, ElementsAre("unauthorized_client"));
  // Binding the port again would throw if the sign-in still held it.
  EXPECT_NO_THROW(LoopbackListener(port, {}));
}

class FileDownload : public RemoteTest {
 protected:
  static constexpr size_t kMiB = 1 << 20;

  void Publish(size_t size) {
    content.resize(size);
    // One random byte in 1021 is enough for a misplaced or repeated range to differ from the
    // original.
    for (size_t at = 0; at < size; at += 1021) content[at] = static_cast<char>(Random::Shared().NextBits());
    Files::Write(files.PathOf("big"), content, {.durable = false});
  }
  std::string Download() {
    const ServerReply reply = Await(ETServer::DownloadFileToLocal(files.UrlOf("big"), path), 0.005f);
    // Drops the errors logged on the way, since these tests judge the returned text.
    TakeErrors();
    return reply.Ok() ? "done" : Format("{0} {1}", reply.code, reply.payload);
  }
  // The next reply is sound, and `change` spoils all after it.
  void AfterTheFirst(std::function<void(Servers::Reply&)> change) {
    host.ClearFaults();
    // Changes nothing, but uses up the first request, so that the lasting change begins with the
    // second.
    host.Tamper("*", [](Servers::Reply&) {}, 1);
    host.Tamper("*", std::move(change));
  }

  Servers::Host& host = files.GetHost();
  // The directory "new" does not exist yet, so the download has to make it.
  const std::string path = home.Path() + "/new/file";
  Bytes content;
};

TEST_F(FileDownload, TenMebibytesComeInThreeRangesDespiteADroppedConnection) {
  Publish(10 * kMiB);
  // Left over from an earlier download; its content must not end up in the result.
  Files::Write(path + ".downloading", "stale");
  host.Tamper("*", [](Servers::Reply&) {}, 1);
  host.Tamper("*", [](Servers::Reply& reply) { reply.cut_after = 1000; }, 1);
  EXPECT_EQ(Download(), "done");
  EXPECT_TRUE(Files::Read(path) == content);
  std::vector<std::string> ranges;
  for (const auto& request : host.Requests()) ranges.push_back(*request.headers.Get("Range"));
  // A range is 4 MiB, or 4194304 bytes. The second one is cut after 1000 bytes and asked for again
  // from its start. The third reaches past the end of the file, at 10485760, and brings the 2 MiB
  // that are left.
  EXPECT_THAT(ranges, ElementsAre("bytes=0-4194303", "bytes=4194304-8388607", "bytes=4194304-8388607",
                                  "bytes=8388608-12582911"));
  EXPECT_THAT(Files::List(home.Path() + "/new"), ElementsAre("file"));
}

TEST_F(FileDownload, AMissingFileIsTriedFourTimesAndLeavesNothing) {
  EXPECT_THAT(Download(), StartsWith("404 "));
  // Even a 404 is tried again: one request and three more.
  EXPECT_THAT(host.Requests(), SizeIs(4));
  EXPECT_THAT(Files::List(home.Path() + "/new"), IsEmpty());
}

TEST_F(FileDownload, APartOfAFileNeverReplacesTheDestination) {
  // Exactly two ranges long, which matters for the last case below.
  Publish(8 * kMiB);
  Files::Write(path, "old");
  AfterTheFirst([](Servers::Reply& reply) { reply = {503, "busy"}; });
  EXPECT_EQ(Download(), "-1 download incomplete: 4194304/8388608");
  // Bytes that claim to start at 0 cannot follow the 4194304 already there, so they are refused
  // and not appended.
  AfterTheFirst([](Servers::Reply& reply) { reply.headers.Set("Content-Range", "bytes 0-4194303/8388608"); });
  EXPECT_EQ(Download(), "-1 invalid content-range start: expected=4194304, got=0");
  // A 200 stands for the file from its beginning, not for a part: the 4 MiB fetched before no
  // longer count, and 5 of 99 bytes remain.
  AfterTheFirst([](Servers::Reply& reply) { reply = {200, "short", {{"Content-Range", "bytes 0-4/99"}}}; });
  EXPECT_EQ(Download(), "-1 download incomplete: 5/99");

  const auto without_total = [](Servers::Reply& reply) { reply.headers = {}; };
  host.ClearFaults();
  host.Tamper("*", without_total, 1);
  // Uses up all four tries for the second range. With no total known there is no "incomplete" to
  // report, so the last status is given.
  host.Fail("*", 503, 4);
  EXPECT_THAT(Download(), StartsWith("503 "));
  EXPECT_EQ(Files::Read(path), "old");

  // Without a total the client cannot tell that 8388608 bytes are the whole file, so it asks for a
  // third range that starts right at the end.
  host.Tamper("*", without_total);
  EXPECT_EQ(Download(), "done") << "the 416 after two full chunks is the end";
  EXPECT_TRUE(Files::Read(path) == content);
}

}  // namespace
}  // namespace Match3Editor
