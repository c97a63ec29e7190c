/*
 * Tests the fetching, caching and failure handling of the remote platform configuration, and the
 * startup gate that waits for it. A request goes to one address and then, if that fails, to the
 * next. A good reply becomes the model's state and is written to a cache file, and a fresh model
 * reads that file back. The server can be told to hold replies, and the clock moves only as the
 * tests step or advance it, so timeouts are reached without real waiting.
 */
#include "core/kit/settings/applet.h"
#include "platform/base/files.h"
#include "platform/scene/preference_store.h"
#include "services/models/multi_address_request.h"
#include "services/models/rtconf_model.h"
#include "services/startup_remote_gate_operation.h"
#include "tests/support/services/services_test.h"

namespace {

using namespace Engine;
using namespace Supports;
using namespace testing;
using Engine::Value;

constexpr const char* kEvent = "OnPelkRtconf_PlatformConfig";
constexpr const char* kPath = Servers::PlatformConfig::kPath;
constexpr const char* kCacheFile = "game/cache_remote_config.json";

class PlatformConfigTest : public Testing::ServicesTest {
 protected:
  // Expects a request that really starts: for an empty player id the model returns null, which the
  // wait would dereference.
  std::shared_ptr<OperationBase> Fetch() {
    const auto operation = model->PlatformConfigRequestAsync(1, "player", "distinct");
    EXPECT_TRUE(StepUntil([&] { return operation->IsDone(); }));
    return operation;
  }

  // Stands in for a restart of the program: the new model knows just what the cache file holds.
  void Restart() { model = std::make_shared<RtconfModel>(); }
  const RtconfModel::ConfigState& State() const { return *model->PlatformConfigState(); }
  // Gives a null value when no request has reached the path yet.
  Json LastBody() const {
    const std::vector<Servers::Request> requests = config.Main().Requests(kPath);
    return requests.empty() ? Json() : ParseJson(requests.back().body);
  }

  std::shared_ptr<RtconfModel> model = std::make_shared<RtconfModel>();
};

TEST_F(PlatformConfigTest, TheSecondAddressServesAndTheTextSurvivesARestart) {
  config.Publish("{}");
  EXPECT_EQ(model->PlatformConfigRequestAsync(1, "", "distinct"), nullptr);
  EXPECT_EQ(Fetch()->Object(), Value("{}"));
  // The first address ends in /error and fails, so the request moves on to the second, and both
  // are seen by the server.
  ASSERT_THAT(config.Main().Requests(), ElementsAre(testing::Field(&Servers::Request::path, EndsWith("/error")),
                                                    testing::Field(&Servers::Request::path, kPath)));
  EXPECT_EQ(config.Main().Requests().back().headers.Get("Content-Type"), "application/json");
  EXPECT_THAT(DumpJson(LastBody()),
              MatchesRegex(R"(\{"os":1,"parameters":\{"app_version":.*"register_ts":"1704067200"\},)"
                           R"("token":".*","scene":"","user_id":"player","distinct_id":"distinct"\})"));
  // This is the MD5 of the two characters {}.
  EXPECT_EQ(State().Hash, "99914b932bd37a50b983c5e7c90ae93b");
  EXPECT_EQ(State().Time, 1'704'067'200);
  EXPECT_THAT(Events(), ElementsAre(kEvent));

  // After this, a registration time taken anew would read 1704068200, so the unchanged value at
  // the end shows that the first one was kept.
  clock.Advance(1000);
  Restart();
  EXPECT_TRUE(State().IsCached());
  EXPECT_EQ(State().Text, "{}");
  Fetch();
  EXPECT_EQ(State().Time, 0) << "the same text keeps its time";
  EXPECT_EQ(LastBody()["parameters"]["register_ts"], "1704067200");
}

TEST_F(PlatformConfigTest, AReplyThatDiffersOnlyOutsideAsciiIsStored) {
  // The two texts differ in a single character outside ASCII. A comparison that dropped such
  // characters would take the second for a repeat and leave the first in the cache.
  for (const char* text : {R"({"title":"春"})", R"({"title":"秋"})"}) {
    config.Publish(text);
    Fetch();
    Restart();
    EXPECT_EQ(State().Text, text);
  }
}

TEST_F(PlatformConfigTest, AFailureKeepsTheTextInForce) {
  config.Publish("{}");
  Fetch();
  // A reply fails unless it is a configuration object, even with status 200. The code may be a
  // number or a string, so "12" gives 12, and 99999999999 does not fit 32 bits and becomes -1,
  // though its message is kept. Even a code of 0 is a failure when the reply is an error message.
  const std::tuple<Servers::Reply, int32_t, const char*> cases[] = {
      {{500}, 500, "500"},
      {{200, " \n"}, -1, "Empty platform config response"},
      {{200, "[1]"}, -1, "JSON object"},
      {{200, R"({"code": 0, "message": "closed"})"}, 0, "closed"},
      {{200, R"({"code": "12", "message": 3})"}, 12, "3"},
      {{200, R"({"code": 99999999999, "message": "big"})"}, -1, "big"}};
  for (const auto& [reply, code, error] : cases) {
    config.Main().Answer(kPath, reply, 1);
    const auto operation = Fetch();
    EXPECT_TRUE(operation->IsFailure()) << error;
    EXPECT_EQ(operation->ErrorCode(), code);
    EXPECT_EQ(State().Stat, -1);
    EXPECT_THAT(State().Error, Optional(HasSubstr(error)));
    // The text from the first fetch stays in force through all the failures.
    EXPECT_EQ(State().Text, "{}");
  }
  // Parameters that are an array instead of an object fail at the start: the operation returned
  // has already failed, with no frame in between.
  EXPECT_TRUE(model->PlatformConfigRequestAsync(1, "", "", "", "[]")->IsFailure());
  EXPECT_TRUE(log.Contains("platform-request-failed: stage=start code=-1"));
}

TEST_F(PlatformConfigTest, TheServiceRefusesATokenUnderAnotherSecret) {
  servers.SetSetting("secrets.platformConfig", "0123456789abcdef");
  UseSettings(servers.Settings());
  EXPECT_EQ(Fetch()->ErrorCode(), 401);
}

TEST_F(PlatformConfigTest, ASilentServerLetsTheGatePassAndItsLateReplyStillLands) {
  // The two steps below, 2.5 and 0.5, meet this limit of 3 seconds exactly.
  Match3::Applet::LocalConfiguration()->SetFloat("startup_remote_gate_timeout", 3);
  config.Main().Hold(kPath);
  StartUp();
  const auto gate = std::make_shared<StartupRemoteGateOperation>()->Perform();
  // Held across the timeout and the late reply, so the checks at the end show that this same
  // object is updated in place.
  const auto state = Hub().Rtconf()->PlatformConfigState();
  Step(2.5f);
  EXPECT_FALSE(gate->IsDone());
  Step(0.5f);
  // The gate lets the startup go on after a timeout. The timeout itself is recorded in the state
  // and not as a failure of the gate.
  EXPECT_TRUE(gate->IsSuccess());
  EXPECT_EQ(RtconfModel::DescribeState(state.get()), "timeout:startup remote gate timeout");

  config.Main().Release();
  ASSERT_TRUE(Await(kEvent, 2));
  // A timeout that is reported after the reply has landed must not overwrite the success.
  Hub().Rtconf()->MarkPlatformConfigTimeout("too late");
  EXPECT_TRUE(state->IsSuccess());
  EXPECT_EQ(state->Error, std::nullopt);
}

TEST_F(PlatformConfigTest, AnAddressThatIsSilentForTenSecondsIsPassedOver) {
  config.Main().Hold(std::string(kPath) + "/error");
  const auto operation = model->PlatformConfigRequestAsync(1, "player", "");
  // The server must be holding the request before the clock jumps. Otherwise the ten seconds could
  // pass before the request is under way.
  ASSERT_TRUE(StepUntil([&] { return config.Main().HeldCount() == 1; }));
  Step(10);
  ASSERT_TRUE(StepUntil([&] { return operation->IsDone(); }));
  EXPECT_TRUE(operation->IsSuccess());
}

TEST_F(PlatformConfigTest, AnErasedFetchEndsWithoutAWord) {
  config.Main().Hold();
  const auto operation = model->PlatformConfigRequestAsync(1, "player", "");
  // While a fetch runs, a further request gets the same operation, even with other arguments.
  EXPECT_EQ(model->PlatformConfigRequestAsync(2, "other", ""), operation);
  // Erasing ends the operation without calling its listeners, so this one fails the test if it
  // runs.
  operation->Completed().Add([](LumoKit::Operation&) { ADD_FAILURE(); });
  model->PlatformConfigErase();
  StepFrames(3);
  EXPECT_EQ(operation->ErrorCode(), -6);
  EXPECT_THAT(Events(), IsEmpty());
  EXPECT_TRUE(State().IsCached());
}

TEST_F(PlatformConfigTest, AnAddressOfAnotherSchemeIsNeverOpened) {
  // The file behind the second address exists and can be read, so the failure comes from the
  // scheme and not from a missing file.
  const auto request = std::make_shared<MultiAddressRequest>(
      std::vector<std::string>{config.Main().Origin() + "/none", "file://" + home.Write("a.json", "{}")}, "{}");
  const auto task = request->StartRequest();
  ASSERT_TRUE(StepUntil([&] { return task.IsDone(); }));
  EXPECT_EQ(request->Request(), nullptr);
  EXPECT_EQ(request->Error(), "Invalid platform config address");
}

TEST_F(PlatformConfigTest, ABrokenCacheOrDiskIsReportedOnceAndDoesNoHarm) {
  home.Write(kCacheFile, "{broken");
  SharedPreferences().SetInt("dc_start_lv", 3);
  Restart();
  EXPECT_TRUE(log.Contains("platform-cache-load: Using default config"));
  {
    // Makes file operations on the cache path fail for as long as the block lasts, and leaves
    // other paths alone.
    const Files::FailureHook full([](FileOperation, std::string_view path) { return path.ends_with(kCacheFile); });
    model->UpdatePlatformParameters("{\"os\": 1, \"level\": 9}");
    Fetch();
  }
  // One warning for the failed save, and the fetched configuration still counts as good although
  // it is not on disk.
  EXPECT_THAT(log.Warnings(), Contains(HasSubstr("platform-cache-save")).Times(1));
  EXPECT_TRUE(model->PlatformConfigOk());
  // The caller's level of 9 is sent as given, but its os of 1 is replaced by the platform's name.
  EXPECT_THAT(DumpJson(LastBody()["parameters"]), MatchesRegex(R"(\{"os":"Android","level":9,.*"1777593600"\})"));
}

}  // namespace
