/*
 * Runs the check for a new revision against local servers. A check reads the status file on the
 * CDN, greets the service named there and, if the answer names a newer revision, downloads the
 * changed bundles and then writes the marker. The fixture has already started the application on
 * revision 100, and a downloaded revision stays idle until a refresh. Greet runs the greeting
 * alone, while Check goes the whole way. Tests set canned answers, faults or held requests on the
 * servers, then judge by error codes, log, requests and marker.
 */
#include "assets/update/asset_update_controller.h"
#include "core/kit/events/event_dispatcher.h"
#include "core/kit/sdk_values/kq_session.h"
#include "msg/entry_point.pb.h"
#include "netutils/common.pb.h"
#include "netutils/packet.pb.h"
#include "platform/base/json.h"
#include "platform/base/text.h"
#include "tests/assets/assets_fixture.h"
#include "tests/platform/net/secure_server.h"

namespace Assets {
namespace {

using namespace Engine;
using testing::ElementsAre;
using testing::HasSubstr;

// The uri carries the full type name of the message, which lets the receiver tell a refusal from
// an answer before it decodes the raw bytes.
Servers::Reply Packet(const google::protobuf::Message& message) {
  netutils::RawPacket packet;
  packet.add_rawany()->set_uri(message.GetTypeName());
  packet.mutable_rawany(0)->set_raw(message.SerializeAsString());
  return {.body = packet.SerializeAsString()};
}

Servers::Reply Naming(const std::string& revision, const std::string& pharon_id = "7",
                      const std::string& redirect = "") {
  msg::EntryPointResponse response;
  response.set_pharonid(pharon_id);
  response.set_redirecturl(redirect);
  response.mutable_resourcedetail()->mutable_androidversion()->set_version(revision);
  response.mutable_resourcedetail()->mutable_androidversion()->set_md5("0f");
  return Packet(response);
}

class HotUpdateTest : public AssetsTest {
 protected:
  HotUpdateTest() : controller(AssetUpdateController::Create()) { EXPECT_TRUE(Initialize()); }

  // True means that a new revision was downloaded; false stands for a failure as well as for
  // having nothing new.
  bool Check() {
    const CompletionSource<bool> result;
    controller->StartUpdate([result](bool ok) { result.SetResult(ok); });
    return Await(result.GetTask());
  }

  std::shared_ptr<AssetUpdate::GreetServerOperation> Greet() {
    const auto greet = AssetUpdater().GreetServer(std::nullopt, "1.8.3", 100);
    EXPECT_TRUE(StepUntil([&] { return greet->IsDone(); }));
    return greet;
  }

  // Changes one file, so revision 105 differs from the built-in one by a single bundle unless the
  // test has written more.
  void PublishNewScript() {
    Write("lua/Bootstrap/main.lua", "return 105");
    Publish("105");
  }

  const std::shared_ptr<AssetUpdateController> controller;
};

TEST_F(HotUpdateTest, TheRequestNamesThePlayerTheRevisionAndTheStatusFile) {
  Supports::NotifyEvent("KQAccount_OnLoginSuccess",
                        std::make_shared<brisvanegame::KQSession>(brisvanegame::KQSession{.Qvid = "p1"}));
  EXPECT_FALSE(Check());
  EXPECT_TRUE(log.Contains("asset/> NO new version"));

  const Servers::Request sent = entry_point.Requests("/pharon").at(0);
  netutils::RawPacket packet;
  msg::EntryPointRequest request;
  // The order in this condition matters: rawany(0) may be read only once the packet has been
  // parsed.
  ASSERT_TRUE(packet.ParseFromString(sent.body) && request.ParseFromString(packet.rawany(0).raw()));
  EXPECT_EQ(sent.headers.Get("Content-Type"), "application/x-protobuf");
  EXPECT_THAT(packet.metadata(), ElementsAre("AppVersion", "1.8.100", "Channel", "ovkconfig_dev", "Language", "en"));
  EXPECT_EQ(packet.rawany(0).uri(), "msg.EntryPointRequest");
  EXPECT_THAT(packet.rawany(0).passthrough(), testing::MatchesRegex("202401010000[0-9]{6}"));
  EXPECT_EQ(request.ShortDebugString(), R"(ClientID: "p1" AppVersion: "1.8.100" PharonId: "local")");
}

TEST_F(HotUpdateTest, AGreetEndsWhateverTheStatusFileSays) {
  const auto range = [](const std::string& url, const std::string& min, const std::string& max) {
    return Format(R"({{"url": "{0}", "version_min": "{1}", "version_max": "{2}"}})", url, min, max);
  };
  const std::string here = entry_point.Origin() + "/";
  const std::pair<std::string, int32_t> cases[] = {
      {range("http://old", "1.0.0", "1.7.99") + "," + range(here, "1.8", "1.8.3") + "," +
           range("http://late", "1.0", "2.0"),
       0},
      {range(here, "1.0", "2.0").insert(1, R"("maintenance": 0, "force_update": "no", "branch": 7,)"), 0},
      {range(here, "1.0", "1.8"), -1},
      {range(here, "one", "2.0"), -1},
      {range("file:///etc", "1.0", "2.0"), -1},
      {"{", -1}};
  const std::string unread_keys = R"({"_meta_auto_gen_": {"ts": 1.5}, "update_info": {"version": 2}, "servers": [)";
  for (const auto& [servers_json, code] : cases) {
    cdn.Main().Answer("/ovk/ovkconfig_dev-pharon.json", {.body = unread_keys + servers_json + "]}"}, 1);
    EXPECT_EQ(Greet()->ErrorCode(), code) << servers_json;
  }
  cdn.Main().Fail("*", 404);
  EXPECT_TRUE(Greet()->IsSuccess());
  // With the CDN at 404 the mirror still delivered the status file. Now both fail, and the code
  // reported is the mirror's 503.
  cdn.Mirror().Fail("*", 503);
  EXPECT_EQ(Greet()->ErrorCode(), 503);
}

TEST_F(HotUpdateTest, AGreetEndsWhateverTheServiceAnswers) {
  netutils::ErrorResponse refusal;
  refusal.set_code(14);
  refusal.set_message("too old");
  // A refusal keeps its own code and text. A body that cannot be decoded gives -2, and so does an
  // empty one; a decoded answer with an unusable field gives -3. 4294967296 is 2^32, one more than
  // 32 bits can hold, and must not wrap round to revision 0.
  const struct {
    Servers::Reply reply;
    int32_t code;
    std::string info;
  } cases[] = {{Packet(refusal), 14, "too old"},
               {{.body = "\xff\xff"}, -2, "data parsed error"},
               {{}, -2, "data parsed error"},
               {Naming("105", ""), -3, "PharonId is null or empty!"},
               {Naming(""), -3, "VersionInfo(LinuxPlayer) is empty (+0f)"},
               {Naming("../105"), -3, "is no revision"},
               {Naming("4294967296"), -3, "is no revision"}};
  for (const auto& [reply, code, info] : cases) {
    entry_point.Answer("/pharon", reply, 1);
    const auto greet = Greet();
    EXPECT_EQ(greet->ErrorCode(), code) << info;
    EXPECT_THAT(greet->ErrorInfo().value_or(""), HasSubstr(info));
  }
}

TEST_F(HotUpdateTest, RedirectsAreFollowedButNotForEver) {
  Servers::Host& other = servers.GetHost("other");
  entry_point.Answer("/pharon", Naming("1", "7", other.Origin()));
  // A redirect to the very address that was asked ends the chain, so this answer counts. Its empty
  // id is accepted after the "7" of the first answer.
  other.Answer("/pharon", Naming("105", "", other.Origin()), 1);
  const auto greet = Greet();
  EXPECT_EQ(greet->Reversion(), 105);
  EXPECT_EQ(greet->ServerStatus()->URL, other.Origin() + "/pharon");

  other.Answer("/pharon", Naming("1", "7", entry_point.Origin()));
  EXPECT_EQ(Greet()->ErrorCode(), -1);
  // The first greeting took two requests. The endless one gives up after nine: the first address
  // and eight redirects.
  EXPECT_EQ(entry_point.Requests().size() + other.Requests().size(), 2u + 9u);
}

TEST_F(HotUpdateTest, AGreetTakesTheAddressAsItIsButGoesNotFromHttpsToHttp) {
  const Testing::SecureServer secure([&](httplib::Server& routes) {
    routes.Post("/pharon", [body = Naming("1", "7", entry_point.Origin()).body](
                               const httplib::Request&, httplib::Response& response) { response.body = body; });
  });
  Json changed = ParseJson(servers.Settings());
  changed["trustedCertificates"] = secure.RootFile();
  changed["production"] = true;
  const Deployment::Override with(DumpJson(changed));
  constexpr int32_t kRefused = -1, kNoConnection = 2;
  // The first address answers over https with a redirect to plain http, which is refused. The
  // second is plain http from the start and is tried as it stands: .invalid does not resolve, so
  // the result is a failed connection and not a refusal.
  const std::pair<std::string, int32_t> cases[] = {{secure.Origin(), kRefused},
                                                   {"http://entry.invalid", kNoConnection}};
  for (const auto& [url, code] : cases) {
    const Json server = {{"url", url}, {"version_min", "1.0"}, {"version_max", "2.0"}};
    cdn.Main().Answer("*", {.body = DumpJson({{"servers", Json::array({server})}})}, 1);
    EXPECT_EQ(Greet()->ErrorCode(), code) << url;
  }
  EXPECT_THAT(entry_point.Requests(), testing::IsEmpty());
}

TEST_F(HotUpdateTest, OnlyChangedBundlesAreFetchedSixAtATimeAndOnlyARefreshSwitches) {
  for (int i = 0; i < 9; ++i) Write(Format("more{0}/file.txt", i), ToText(i));
  PublishNewScript();
  const auto bundles = [&] {
    return std::ranges::count_if(cdn.Main().Requests(),
                                 [](const auto& request) { return request.path.ends_with(".bundle"); });
  };
  // The manifest has to be fetched before the hold, for it lies in the same folder as the bundles
  // and would be held with them, so no bundle would be asked for.
  const auto preparation = AssetManager::DefaultPackage().PrepareVersion("105");
  ASSERT_TRUE(StepUntil([&] { return preparation->IsDone(); }));
  cdn.Main().Hold("/ovk/android_1.8/*");
  const auto check = controller->StartUpdate(nullptr);
  ASSERT_TRUE(StepUntil([&] { return cdn.Main().HeldCount() >= 6; }));
  StepFrames(50, 0);
  EXPECT_EQ(bundles(), 6);
  Match3::Applet::SetHotUpdateEnable(true);
  // Just past the minute after which Tick would start another check, were none running.
  clock.Advance(61);
  controller->Tick();
  EXPECT_EQ(std::ranges::count(log.Lines(), "ovk/core/> ovk/updater/> Greet start"), 1) << "a check is still running";
  cdn.Main().Release();
  Await(check);

  // Nine from the new folders and one for the script; the unchanged picture is not fetched.
  EXPECT_EQ(bundles(), 10);
  EXPECT_EQ(Marker(), "105");
  EXPECT_EQ(controller->PreDownloadedVersion(), "105");
  EXPECT_EQ(EntryScript(), "return 100");
  const CompletionSource<std::string> refreshed;
  AssetApi::RefreshDefaultPackageManifestForSoftRestart([refreshed](bool ok, auto current, auto target, auto error) {
    refreshed.SetResult(Format("{0} {1} {2} [{3}]", ok, current, target, error));
  });
  EXPECT_EQ(Await(refreshed.GetTask()), "True 100 105 []");
  EXPECT_EQ(EntryScript(), "return 105");
}

TEST_F(HotUpdateTest, TheMirrorServesWhileTheCdnIsDown) {
  PublishNewScript();
  cdn.Main().SetDown(true);
  EXPECT_TRUE(Check());
}

TEST_F(HotUpdateTest, TooLittleDiskLeavesTheMarkerAlone) {
  PublishNewScript();
  // One byte short of 20 MiB. The bundle is tiny, so a fixed minimum decides, and exactly 20 MiB
  // passes.
  Device::Settings().free_storage_bytes = (20 << 20) - 1;
  EXPECT_FALSE(Check());
  EXPECT_EQ(Marker(), "100");
  Device::Settings().free_storage_bytes = 20 << 20;
  EXPECT_TRUE(Check());
}

TEST_F(HotUpdateTest, ChecksComeEachMinuteWhileEnabledAndEndWithTheFirstDownload) {
  int checks = 0;
  // The controller keeps this callback and also reports to it the checks that Tick starts later,
  // so the counter goes on rising.
  Await(controller->StartUpdate([&](bool) { ++checks; }));
  // A Tick that starts nothing logs nothing, so the lambda returns false at once instead of
  // waiting for a report that will not come.
  const auto a_minute_later = [&] {
    const size_t before = log.Lines().size();
    clock.Advance(61);
    controller->Tick();
    const int seen = checks;
    return log.Lines().size() > before && StepUntil([&] { return checks > seen; });
  };
  EXPECT_FALSE(a_minute_later());
  Match3::Applet::SetHotUpdateEnable(true);
  EXPECT_TRUE(a_minute_later());
  PublishNewScript();
  EXPECT_TRUE(a_minute_later());
  EXPECT_EQ(Marker(), "105");
  EXPECT_FALSE(a_minute_later());
}

// The test calls neither StartUpdate nor Tick itself, so the greeting it waits for has to come
// from the change back to online.
TEST_F(HotUpdateTest, AReturnToOnlineStartsACheck) {
  Match3::Applet::SetHotUpdateEnable(true);
  PublishNewScript();
  Servers::Host& probed = servers.GetHost("tool");
  probed.SetDown(true);
  ASSERT_TRUE(StepUntil([&] { return log.Contains("[NetworkState] OFF"); }, 1));
  EXPECT_FALSE(log.Contains("Greet start"));
  probed.SetDown(false);
  ASSERT_TRUE(StepUntil([&] { return log.Contains("Greet start"); }, 1));
  EXPECT_TRUE(StepUntil([&] { return Marker() == "105"; }));
}

TEST_F(HotUpdateTest, WhicheverFileOperationFailsTheMarkerNamesAWholeRevision) {
  Write("more/file.txt", "new");
  PublishNewScript();
  const std::string cache = PackageExtension::AssetPackageHelper::GetMobileCacheRoot();
  // Breaks the disk at the first change, then at the second and so on, until a check needs fewer
  // changes than that and succeeds.
  for (int failing = 1;; ++failing) {
    Files::DeleteDirectory(cache);
    Files::Write(MarkerPath(), "100");
    int changes = 0;
    bool ok = false;
    {
      // The disk stays broken, as it does for a process that is killed here.
      const Files::FailureHook hook([&](FileOperation operation, std::string_view path) {
        // Reads and listings neither count nor fail. With failing at 3, two changes in the cache
        // go through, and the third and those after it fail.
        const bool changing = operation != FileOperation::Read && operation != FileOperation::List;
        return changing && path.starts_with(cache) && ++changes >= failing;
      });
      ok = Check();
    }
    ASSERT_EQ(Marker(), ok ? "105" : "100") << failing;
    if (!ok) continue;
    EXPECT_EQ(Files::List(cache + "/Bundles/Default").size(), 2u);
    // Proves that the loop has broken at least eight different changes and did not end early
    // because the hook missed them.
    EXPECT_GT(failing, 8);
    break;
  }
}

TEST_F(HotUpdateTest, ABundleThatAnEarlierRunLeftMustAlsoReachTheDiskBeforeTheMarker) {
  PublishNewScript();
  // The first pass leaves the bundle on disk and fails at the marker. The second must fail too,
  // for a bundle that is already there is still written before the marker may move.
  for (const char* failing : {".version", ".bundle"}) {
    const Files::FailureHook hook([&](FileOperation operation, std::string_view path) {
      return operation == FileOperation::Write && path.ends_with(failing);
    });
    EXPECT_FALSE(Check()) << failing;
  }
  EXPECT_EQ(Marker(), "100");
  EXPECT_TRUE(Check());
}

TEST_F(HotUpdateTest, TheCacheToolsReportTheirFailures) {
  Write("album/card.txt", "card");
  Write("package.json", R"({"tags": {"album": ["album"]}})");
  Publish("105");
  ASSERT_TRUE(Await(controller->UpdatePackageManifest("Default", "105")));
  // Two failures on each host are enough to fail the first delivery; the second succeeds, so the
  // failure is not remembered.
  for (auto* host : {&cdn.Main(), &cdn.Mirror()}) host->Fail("*", 500, 2);
  EXPECT_FALSE(Await(controller->DeliveryDownload("Default", {"album"})));
  EXPECT_TRUE(Await(controller->DeliveryDownload("Default", {"album"})));
  EXPECT_FALSE(Await(controller->UpdatePackageManifest("Default", "999")));
  EXPECT_TRUE(Await(controller->Unpack()));
  entry_point.Drop("*");
  Await(controller->TestingHotUpdate());
  EXPECT_TRUE(log.Contains("asset/> greet fail: 2 "));
}

}  // namespace
}  // namespace Assets
