/*
 * Runs HTTP requests, connection probes and remote logging against a local server that can be
 * taken down, told to fail or made to hold its answers. The fixture points the settings at that
 * server before it launches the network service. Requests finish while the test steps time, so the
 * helpers step until a reply or a recorded request has arrived, and the tests compare codes,
 * bodies and request paths.
 */
#include "core/kit/events/event_dispatcher.h"
#include "core/kit/kit_types.h"
#include "core/kit/logging/lumo_log.h"
#include "core/kit/logging/remote_log_client.h"
#include "core/kit/network/network_service.h"
#include "core/kit/network/network_state_service.h"
#include "core/kit/operations/operation_service.h"
#include "core/kit/operations/triggers.h"
#include "core/kit/settings/applet.h"
#include "platform/base/deployment.h"
#include "platform/base/files.h"
#include "platform/base/json.h"
#include "platform/scene/application.h"
#include "tests/support/scene/scene_test.h"
#include "tools/servers/local_servers.h"

namespace LumoKit {
namespace {

using namespace Engine;
using namespace testing;

class Network : public Testing::SceneTest {
 protected:
  Network() : SceneTest({RegisterKitTypes}) {
    host.Get("/empty", [](const auto&) { return Servers::Reply(); });
    host.Get("/partial", [](const auto&) { return Servers::Reply{203, "some"}; });
    // Sends each body back, so a test can compare what went out with what came in. A GET on an
    // unlisted path is answered with 404.
    host.Post("/*", [](const Servers::Request& request) { return Servers::Reply{200, request.body}; });
    servers.SetSetting("hosts.log", host.Origin());
    servers.SetSetting("secrets.logWebhook", host.Origin() + "/hook");
    // The override is built after the addresses are set and before the services start, which read
    // the settings in force.
    settings.emplace(servers.Settings());
    SetReachable(true);
    Match3::Applet::Initialize();
    NetworkService::Launch();
  }

  static void SetReachable(bool reachable) {
    using enum NetworkReachability;
    Device::Settings().reachability = reachable ? ReachableViaLocalAreaNetwork : NotReachable;
  }
  // Without a body this is a GET; an empty body is still a POST. The result must not arrive inside
  // the call itself, which the first check proves. The callback writes to a local variable, so the
  // method waits for it before returning.
  std::pair<int32_t, Bytes> Exchange(const std::string& path, std::optional<Bytes> body = {}) {
    std::optional<std::pair<int32_t, Bytes>> outcome;
    const HttpResult result = [&](int32_t code, const Bytes& data) { outcome = {code, data}; };
    IHttpService& http = Services::Require<IHttpService>();
    body ? http.HttpPost(host.Origin() + path, *body, result) : http.HttpGet(host.Origin() + path, result);
    EXPECT_FALSE(outcome);
    EXPECT_TRUE(StepUntil([&] { return outcome.has_value(); }));
    return outcome.value();
  }
  Engine::Ref<RemoteLogClient> LaunchRemoteLog() {
    servers.SetSetting("remoteLog.enabled", true);
    // The override made in the constructor lacks the new switch and has to be replaced before the
    // launch.
    settings.emplace(servers.Settings());
    return RemoteLogClient::Launch();
  }
  // Waits until the path has received count requests and returns the body of the last of these, so
  // count starts at 1.
  Json AwaitPost(std::string_view path, size_t count = 1) {
    EXPECT_TRUE(StepUntil([&] { return host.Requests(path).size() >= count; }, 0.1f));
    return ParseJson(host.Requests(path).at(count - 1).body);
  }

  // Declared before host, which refers into it, and before settings, so that the override is
  // destroyed first.
  Servers::LocalServers servers{home.Path("servers")};
  Servers::Host& host = servers.GetHost("tool");
  std::optional<Deployment::Override> settings;
};

TEST_F(Network, EachOutcomeHasItsCode) {
  // The explicit length keeps the bytes after the zero; without it the text would end at "a".
  const Bytes binary("a\0\xff", 3);
  EXPECT_THAT(Exchange("/empty"), Pair(0, ""));
  EXPECT_THAT(Exchange("/echo", binary), Pair(0, binary));
  EXPECT_THAT(Exchange("/echo", ""), Pair(0, ""));
  // A script may pass nil as the body. The outcome is not observed here, just the arrival of the
  // request.
  RunLua("LumoKit.Services.Retrieve(LumoKit.IHttpService):HttpPost('" + host.Origin() + "/bare', nil)");
  EXPECT_TRUE(StepUntil([&] { return !host.Requests("/bare").empty(); }));
  EXPECT_THAT(Exchange("/missing"), Pair(404, HasSubstr("404")));
  host.SetDown(true);
  // Without any HTTP answer the code is 2 and the data holds a message.
  EXPECT_THAT(Exchange("/empty"), Pair(2, Not("")));
}

TEST_F(Network, ABlockingDownloadWritesOnlyWhatArrived) {
  const auto download = [&](const char* path, const char* file) {
    return Services::Require<IHttpService>().DownloadSync(host.Origin() + path, home.Path(file));
  };
  // The target folder is missing, and the download returns -1 instead of creating it.
  EXPECT_EQ(download("/empty", "out/a"), -1);
  Files::CreateDirectories(home.Path("out"));
  EXPECT_EQ(download("/empty", "out/a"), 0);
  // A success other than 200 is returned as its own status, but the body is still written. The 404
  // and the unreachable host leave no file behind.
  EXPECT_EQ(download("/partial", "out/b"), 203);
  EXPECT_EQ(download("/missing", "out/c"), 404);
  host.SetDown(true);
  EXPECT_EQ(download("/empty", "out/d"), 2);
  EXPECT_THAT(Files::List(home.Path("out")), ElementsAre("a", "b"));
  EXPECT_EQ(home.Read("out/b"), "some");
}

TEST_F(Network, TheProbeChainOutlivesAFailingListener) {
  NetworkStateService::Launch();
  INetworkStateService& state = Services::Require<INetworkStateService>();
  std::vector<int32_t> heard;
  state.AddStateChangeListener([&](int32_t code) {
    heard.push_back(code);
    // Throws at each change. The later change to 0 shows that probing goes on regardless, and the
    // two errors end up in the log.
    throw FormatError("listener");
  });
  EXPECT_TRUE(state.Connected());

  host.SetDown(true);
  Step(10);
  ASSERT_TRUE(StepUntil([&] { return !state.Connected(); }));
  host.SetDown(false);
  // After a failed probe the next one is due 3 seconds later: nothing arrives within 2.5 seconds,
  // and the remaining 0.5 brings the request.
  Step(2.5f);
  EXPECT_THAT(host.Requests(), IsEmpty());
  Step(0.5f);
  ASSERT_TRUE(StepUntil([&] { return state.Connected(); })) << "a 404 counts as an answer";
  EXPECT_EQ(host.Requests().at(0).path, "/ovk");
  // 1 reports the loss and 0 the return; the connected state at launch is not announced.
  EXPECT_THAT(heard, ElementsAre(1, 0));
  EXPECT_THAT(TakeErrors(), SizeIs(2));
}

TEST_F(Network, LosingTheSystemsNetworkShowsAtOnceAndOnlyAProbeUndoesIt) {
  NetworkStateService::Launch();
  OperationService::Launch();
  SetReachable(false);
  Step(1);
  // The system's network is back, but the state stays disconnected until a probe is answered.
  SetReachable(true);
  const auto trigger = std::make_shared<Supports::NetworkConnectedTrigger>()->Perform();
  // Nine seconds after the launch the trigger is still waiting. The tenth second brings the probe
  // that completes it.
  Step(8);
  EXPECT_FALSE(trigger->IsDone());
  Step(1);
  EXPECT_TRUE(StepUntil([&] { return trigger->IsSuccess(); }));
  EXPECT_THAT(log.Lines(), ElementsAre(EndsWith("] ON"), EndsWith("] OFF"), EndsWith("] ON")));

  RunLua("Match3.Core.EventDispatcher.Register('OnApplicationPause', function(_, args) paused = args.Arg0 end)");
  // A pause of the application reaches scripts as an event with the new state in Arg0.
  Application::SetPaused(true);
  EXPECT_EQ(RunLua("return paused"), Engine::Value(true));
}

TEST_F(Network, TheRemoteLogShipsSwitchedOff) {
  // The setting is not switched on in this test, so Launch yields nil, and sending a line before
  // it has no effect and logs nothing.
  EXPECT_TRUE(
      RunLua("LumoKit.RemoteLogClient.SendLogFromLua('Log', 'x') return LumoKit.RemoteLogClient.Launch()").IsNil());
  EXPECT_FALSE(Make<RemoteLogClient>()->Enabled());
  EXPECT_THAT(log.Lines(), IsEmpty());
}

TEST_F(Network, TheRemoteLogSendsOthersLinesAfterTheSessionsStartAndNeverItsOwn) {
  const auto client = LaunchRemoteLog();
  // Keeps "unwanted" out of the first batch, which is expected to hold just "first".
  client->captureWarning = false;
  LumoLog::Debug("first");
  Log::Warning("unwanted");
  // Each report is now answered with an error, which gives the client a reason to complain in the
  // log it is watching.
  host.Fail("/ovk/api/*", 500);
  RemoteLogClient::StartSession("7");
  // A session is already running, so this call changes nothing and the batch below still carries
  // "7".
  RemoteLogClient::StartSession("8");

  const Json start = AwaitPost("/ovk/api/session/start");
  EXPECT_THAT(start["sessionId"].get<std::string>(), MatchesRegex("[0-9a-f]{32}"));
  // The device data is a JSON text inside the JSON body and has to be parsed a second time.
  EXPECT_EQ(ParseJson(start["deviceInfo"].get<std::string>())["screenWidth"], 1280);
  EXPECT_EQ(DumpJson(AwaitPost("/ovk/api/log")),
            R"({"uid":"7","sessionId":")" + client->GetSessionId() +
                R"(","logs":[{"type":"Log",)"
                R"("message":"ovk/core/> first","stackTrace":"","clientTime":"2024-01-01T00:00:00.000Z"}]})");

  // With warnings captured again, a complaint of the client about the failed reports would join
  // "second". The size of 1 shows that it does not.
  client->captureWarning = true;
  RemoteLogClient::SendLogFromLua("Mine", "second");
  EXPECT_EQ(AwaitPost("/ovk/api/log", 2)["logs"].size(), 1u);
  Log::Info("last");
  Application::AnnounceQuit();
  // No time is stepped after the quit, so the remaining lines must have been sent during the
  // announcement.
  EXPECT_EQ(ParseJson(host.Requests("/ovk/api/log").at(2).body)["logs"][0]["message"], "last");

  // The server accepts requests but does not answer; quitting has to give up in under 8 seconds.
  host.Hold();
  Log::Info("unheard");
  const auto quit_at = std::chrono::steady_clock::now();
  Application::AnnounceQuit();
  EXPECT_LT(std::chrono::steady_clock::now() - quit_at, std::chrono::seconds(8)) << "the player is waiting";
}

TEST_F(Network, TheChatCardIsValidJsonWhateverItsTexts) {
  const auto client = LaunchRemoteLog();
  // "&" and "#" would break the query of the link, so they must appear as %26 and %23.
  client->StartWithUid("a&b#");
  client->NotifyFeishu("\\ \"q\"\r\n\t");
  const Json card = AwaitPost("/hook")["card"];
  EXPECT_EQ(card["header"]["title"]["content"], "\\ \"q\"\n\t");
  EXPECT_EQ(card["elements"][1]["actions"][0]["url"],
            host.Origin() + "/ovk?uid=a%26b%23&sessionId=" + client->GetSessionId());
  // The line break turns into two spaces, which with 117 letters and "é" makes 120 characters. The
  // limit counts characters and not bytes, so "é" stays whole and "!" is cut.
  EXPECT_EQ(RemoteLogClient::Shorten("\r\n" + std::string(117, 'x') + "é!"), "  " + std::string(117, 'x') + "é");
}

}  // namespace
}  // namespace LumoKit
