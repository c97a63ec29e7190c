/*
 * Starts the local servers and fetches files from them over HTTP. The first test runs the real
 * lumo-servers program twice on one data folder, the second starts a Cdn within the test and
 * checks byte ranges and the borders of its folder.
 */
#include <csignal>

#include <gmock/gmock.h>

#include "platform/base/deployment.h"
#include "platform/base/files.h"
#include "tests/support/child_process.h"
#include "tests/support/paths.h"
#include "tests/support/temp_dir.h"
#include "tools/servers/cdn.h"

namespace Servers {
namespace {

using namespace Engine;

TEST(LumoServers, ServesItsDataFolderAtTheAddressesInItsSettings) {
  const Testing::TempDir data;
  data.Write("cdn/ovk/a+b.json", "{}");
  std::vector<std::string> secrets;
  // The second run finds the settings left by the first, and must keep the secret instead of
  // making a new one.
  for (int run = 0; run < 2; ++run) {
    Testing::ChildProcess servers({Testing::BuildPath("bin/lumo-servers"), "--data", data.Path()});
    ASSERT_TRUE(servers.WaitForOutput("ready")) << servers.Output();
    Deployment::Load(data.Path("settings.json"));
    for (const char* host : {"cdn", "storage"}) {
      // The plus sign must not be read as a space, and the query must not become part of the file
      // name.
      EXPECT_EQ(Fetch({.url = Deployment::Host(host) + "/ovk/a+b.json?v=1"}).body, "{}");
    }
    secrets.push_back(Deployment::Secret("textKey"));
    servers.Signal(SIGTERM);
    EXPECT_EQ(servers.Wait().exit_code, 0);
  }
  EXPECT_EQ(secrets[0], secrets[1]);
}

TEST(Cdn, ServesRangesAndNothingOutsideItsFolder) {
  const Testing::TempDir data;
  LocalServers servers(data.Path());
  const Cdn& cdn = servers.Start<Cdn>();
  Files::Write(cdn.PathOf("ovk/digits"), "0123456789");
  // Lies in the data folder but beside the CDN's own, where the encoded path below would lead if
  // it were followed. The file exists, so the 404 comes from the refusal.
  data.Write("private", "private");

  const auto get = [&](const std::string& path, const std::string& range) {
    const HttpResponse reply = Fetch({.url = cdn.Main().Origin() + path, .headers = {{"Range", range}}});
    return Format("{0} {1} {2}", reply.status, reply.headers.Get("Content-Range"), reply.body);
  };
  EXPECT_EQ(get("/ovk/digits", "bytes=2-4"), "206 bytes 2-4/10 234");
  // An end beyond the file is cut to its last byte, 9. A start at 10, the size itself, has nothing
  // left to give and gets 416.
  EXPECT_EQ(get("/ovk/digits", "bytes=8-4194303"), "206 bytes 8-9/10 89");
  EXPECT_EQ(get("/ovk/digits", "bytes=10-"), "416 bytes */10 ");
  EXPECT_EQ(get("/ovk/..%2F..%2Fprivate", "bytes=0-1"), "404  not found");
}

}  // namespace
}  // namespace Servers
