/*
 * Runs batch downloads from Lua against a local server and judges them by the log, the files in
 * the home folder and the requests the server saw. Download starts a batch and returns, and
 * Reported then steps the world until the outcome is logged. Holding a reply on the server keeps a
 * download unfinished for as long as a test needs.
 */
#include "platform/base/files.h"
#include "tests/script_api/script_api_fixture.h"
#include "tools/servers/local_servers.h"

namespace {

using namespace Engine;
using namespace Testing;
using testing::ElementsAre;

struct Batches : ScriptApiTest {
  Batches() {
    for (const std::string name : {"1", "2", "3"}) {
      cdn.Get("/levels/" + name + ".bytes",
              [name](const Servers::Request&) { return Servers::Reply{.body = "level " + name}; });
    }
  }

  // The names are pasted into a Lua table, so they must come as quoted literals separated by
  // commas.
  void Download(const std::string& names) {
    Call("function(url, folder) Match3.BatchDownloader.Download(url, folder, {" + names + "}) end",
         cdn.Origin() + "/levels", home.Path("levels"));
  }
  bool Reported(const std::string& outcome, const std::string& name) {
    return StepUntil([&] { return log.Contains(outcome + " to download file\n" + cdn.Origin() + "/levels/" + name); });
  }

  // The order of these members matters: the servers are built on the folder's path, and cdn refers
  // into the servers.
  TempDir data;
  Servers::LocalServers servers{data.Path()};
  Servers::Host& cdn = servers.GetHost("cdn");
};

TEST_F(Batches, SkipWhatIsThereAndGoOnAfterFailures) {
  home.Write("levels/1.bytes", "mine");
  Download("'1', '2', '2', 'absent', '../escape', '3'");
  ASSERT_TRUE(Reported("Succ", "3"));
  EXPECT_TRUE(Reported("Fail", "absent"));
  EXPECT_TRUE(Reported("Fail", "../escape"));
  EXPECT_THAT(Files::List(home.Path("levels")), ElementsAre("1.bytes", "2.bytes", "3.bytes"));
  EXPECT_EQ(home.Read("levels/1.bytes") + home.Read("levels/2.bytes"), "minelevel 2");
  // One request each for 2, absent and 3. The file already there, the repeated name and the path
  // that leaves the folder cause none.
  EXPECT_EQ(cdn.Requests().size(), 3);
}

TEST_F(Batches, FileThatAnotherBatchIsFetchingIsSkipped) {
  cdn.Hold("/levels/1.bytes");
  Download("'1'");
  // Waits until the first batch's request has reached the server, so the second batch meets a
  // download in progress.
  ASSERT_TRUE(StepUntil([&] { return cdn.HeldCount() == 1; }));
  Call(R"(function(url, folder)
    local function pair(name) return Match3.BatchDownloader.UrlFilePair(url .. name, folder .. name) end
    Match3.BatchDownloader({ pair("/1.bytes"), pair("/2.bytes") }):StartDownload() end)",
       cdn.Origin() + "/levels", home.Path("levels"));
  ASSERT_TRUE(Reported("Succ", "2"));
  cdn.Release();
  ASSERT_TRUE(Reported("Succ", "1"));
  EXPECT_EQ(cdn.Requests("/levels/1.bytes").size(), 1);
}

TEST_F(Batches, StalledDownloadDoesNotHoldUpTheEndOfTheWorld) {
  // The reply is still held when the body ends, so the teardown runs with a download under way.
  cdn.Hold();
  Download("'1'");
  ASSERT_TRUE(StepUntil([&] { return cdn.HeldCount() == 1; }));
}

TEST_F(Batches, FailedMoveIsReported) {
  // A folder with something in it takes the place of the target file, so the download succeeds but
  // cannot be moved there.
  Files::CreateDirectories(home.Path("levels/1.bytes/in the way"));
  Download("'1', '2'");
  EXPECT_TRUE(Reported("Fail", "1"));
  EXPECT_TRUE(Reported("Succ", "2"));
}

}  // namespace
